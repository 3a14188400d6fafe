/**
 * The browser's back button is the phone's: it goes back in the app, and leaves the page only when
 * there is nothing to go back to. One spare entry in the history catches it.
 */
export function onBackPress(handler: () => boolean): () => void {
  const onPop = () => {
    if (handler()) history.pushState('app', '');
    else history.back();
  };
  if (history.state !== 'app') history.pushState('app', '');
  window.addEventListener('popstate', onPop);
  return () => window.removeEventListener('popstate', onPop);
}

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

/** A framed page has its steps back from the browser before the app hears of the button. */
export const takeOverBackPress =
  (_handler: () => void): (() => void) =>
  () => {};

/**
 * The browser's back button is the phone's: it closes what stands above the screen or goes back in
 * the app, and leaves the page only when there is nothing to go back to. One spare entry in the
 * history catches it.
 */
const handlers: (() => boolean)[] = [];

/** The newest handler is asked first. True: it has done something. */
export function onBackPress(handler: () => boolean): () => void {
  if (history.state !== SPARE) history.pushState(SPARE, '');
  window.addEventListener('popstate', onPop);
  handlers.push(handler);
  return () => {
    handlers.splice(handlers.indexOf(handler), 1);
  };
}

const SPARE = 'app';

function onPop(): void {
  if (handlers.toReversed().some(handler => handler())) history.pushState(SPARE, '');
  else history.back();
}

/** A framed page has its steps back from the browser before the app hears of the button. */
export const takeOverBackPress =
  (_handler: () => void): (() => void) =>
  () => {};

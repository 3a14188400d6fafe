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

const closers: (() => void)[] = [];

/** The back button and Escape close what was opened last. */
export function onDismiss(close: () => void): () => void {
  const allowBack = onBackPress(() => {
    close();
    return true;
  });
  document.addEventListener('keydown', onEscape, { capture: true });
  closers.push(close);
  return () => {
    allowBack();
    closers.splice(closers.indexOf(close), 1);
  };
}

function onEscape(event: KeyboardEvent): void {
  // While a word is being composed, Escape drops that word.
  if (event.key !== 'Escape' || event.isComposing || event.repeat) return;
  // The browser's own dialogs stand above everything, and hear the key themselves.
  if (closers.length === 0 || document.querySelector('dialog[open]')) return;
  event.stopPropagation();
  closers.at(-1)?.();
}

/**
 * The browser's back button is the phone's: it closes what stands above the screen or goes back in
 * the app, and leaves the page only when there is nothing to go back to. Spare entries in the history
 * catch it; after each press the page goes forward to the last of them again. They come with the first
 * click, since a browser passes over entries that a page adds by itself.
 */
const handlers: (() => boolean)[] = [];

/** The newest handler is asked first. True: it has done something. */
export function onBackPress(handler: () => boolean): () => void {
  window.addEventListener('click', addSpares, { capture: true });
  window.addEventListener('popstate', onPop);
  handlers.push(handler);
  return () => {
    handlers.splice(handlers.indexOf(handler), 1);
  };
}

/** Whoever presses fast does so again before the page is at the last one. */
const SPARES = 5;

/** The state of each is its number. */
function addSpares(): void {
  if (history.state) return;
  for (let number = 1; number <= SPARES; number++) history.pushState(number, '');
}

function onPop(): void {
  if (history.state === SPARES) return;
  const isDone = handlers.toReversed().some(handler => handler());
  history.go(isDone ? SPARES - history.state : -history.state || -1);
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

/** Gives back a function that returns the keyboard's focus to where it is now. */
export function rememberFocus(): () => void {
  const focused = document.activeElement;
  return () => {
    if (focused instanceof HTMLElement && focused.isConnected) focused.focus();
  };
}

let wasForInputMethod = false;
document.addEventListener(
  'keydown',
  event => {
    wasForInputMethod = event.isComposing;
  },
  { capture: true },
);

/** Whether the latest key belonged to a word being composed: Escape drops that word, nothing else. */
export const wasKeyForInputMethod = () => wasForInputMethod;

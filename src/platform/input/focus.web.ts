const layerOf = (element: Element) => element.closest('[role="dialog"], dialog');

/** What had the focus last on the page and in each dialog above it, the latest first. */
let trail: HTMLElement[] = [];
document.addEventListener(
  'focusin',
  ({ target }) => {
    if (!(target instanceof HTMLElement)) return;
    const others = trail.filter(it => it.isConnected && layerOf(it) !== layerOf(target));
    trail = [target, ...others];
  },
  { capture: true },
);

/**
 * Gives back a function that returns the keyboard's focus to where it is now. A menu is gone by
 * then: from there it returns to what had opened the menu.
 */
export function rememberFocus(): () => void {
  const [last] = trail;
  // A busy button drops the focus, and so does a dialog's field at Enter.
  const wasDropped = last?.matches(':disabled, [role="dialog"]:not([inert]) *') && last.isConnected;
  const focused = wasDropped ? last : document.activeElement;
  if (!(focused instanceof HTMLElement)) return () => {};
  const places = layerOf(focused) ? trail : [focused];
  return () => {
    for (const place of places) {
      place.focus();
      if (document.activeElement === place) return;
    }
  };
}

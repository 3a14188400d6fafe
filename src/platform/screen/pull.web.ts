interface PullListener {
  /** Pixels, as far as the list gives way. */
  onMove(distance: number): void;
  onEnd(distance: number): void;
}

/** Pixels that a hand moves without meaning it. */
const SLACK = 8;

/** A pull begins where the list stands at its top, and goes down rather than sideways. */
export function listenForPull(list: HTMLElement, { onMove, onEnd }: PullListener): () => void {
  const listening = new AbortController();
  let start: { x: number; y: number } | undefined;
  let distance = 0;

  const begin = (x: number, y: number) => {
    start = list.scrollTop <= 0 ? { x, y } : undefined;
  };
  /** True while the list is being pulled. */
  const move = (x: number, y: number): boolean => {
    if (!start) return false;
    const [across, down] = [Math.abs(x - start.x), y - start.y];
    if (distance === 0) {
      if (Math.max(across, Math.abs(down)) < SLACK) return false;
      if (down <= across) {
        start = undefined;
        return false;
      }
    }
    // Half as far as the hand, as on a phone. Pulled back, it is still the same pull.
    distance = Math.max(1, (down - SLACK) / 2);
    onMove(distance);
    return true;
  };
  const end = () => {
    if (distance > 0) onEnd(distance);
    start = undefined;
    distance = 0;
  };

  const { signal } = listening;
  const on = <Name extends keyof HTMLElementEventMap>(
    target: HTMLElement | Window,
    name: Name,
    listener: (event: HTMLElementEventMap[Name]) => void,
  ) => target.addEventListener(name, listener as EventListener, { signal, passive: false });

  on(
    list,
    'touchstart',
    ({ touches: [finger] }) => finger && begin(finger.clientX, finger.clientY),
  );
  on(list, 'touchmove', event => {
    const [finger] = event.touches;
    // The browser would scroll, or load the page anew.
    if (finger && move(finger.clientX, finger.clientY) && event.cancelable) event.preventDefault();
  });
  on(list, 'touchend', end);
  on(list, 'touchcancel', end);

  on(list, 'mousedown', ({ button, clientX, clientY }) => button === 0 && begin(clientX, clientY));
  on(window, 'mousemove', ({ buttons, clientX, clientY }) => {
    // Nobody hears the button come up from a scroll bar, or from selected text that was dragged.
    if (buttons === 0) end();
    // What the mouse passes would be selected.
    if (move(clientX, clientY)) getSelection()?.removeAllRanges();
  });
  on(window, 'mouseup', () => {
    if (distance > 0) ignoreClick();
    end();
  });
  return () => listening.abort();
}

/** The mouse comes up over a row, which has not been meant. */
function ignoreClick(): void {
  const stop = (event: Event) => event.stopPropagation();
  window.addEventListener('click', stop, { capture: true });
  setTimeout(() => window.removeEventListener('click', stop, { capture: true }));
}

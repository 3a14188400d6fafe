/**
 * For what has just opened or closed under the pointer: the second half of a double click would press
 * whatever lies there now. A new click counts at once.
 */
export function ignoreSecondClick(): void {
  for (const type of EVENTS) window.addEventListener(type, ignoreRepeated, { capture: true });
}

const EVENTS = ['mousedown', 'click'] as const;

function ignoreRepeated(event: MouseEvent): void {
  if (event.detail > 1) {
    event.preventDefault();
    event.stopPropagation();
  } else {
    for (const type of EVENTS) window.removeEventListener(type, ignoreRepeated, { capture: true });
  }
}

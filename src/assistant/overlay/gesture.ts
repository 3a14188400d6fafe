/** Tells a tap, a double tap, a long press and a drag apart. Each touch is at most one of them. */

const DOUBLE_TAP_WINDOW = 250;
const LONG_PRESS = 300;
const DRAG_THRESHOLD = 10;

export type OrbGesture =
  | { type: 'tap' | 'doubleTap' | 'longPress' }
  /** How far from where the finger came down. */
  | { type: 'drag' | 'drop'; dx: number; dy: number };

export function recognizeGestures(tell: (gesture: OrbGesture) => void) {
  let touch: 'none' | 'undecided' | 'dragging' = 'none';
  let isSecondTouch = false;
  let moved = { dx: 0, dy: 0 };
  let tapTimer: ReturnType<typeof setTimeout> | undefined;
  let holdTimer: typeof tapTimer;

  function stopTimers(): void {
    clearTimeout(tapTimer);
    clearTimeout(holdTimer);
    tapTimer = undefined;
  }

  /** The system has taken the touch, or the orb goes away. */
  function cancel(): void {
    stopTimers();
    if (touch === 'dragging') tell({ type: 'drop', ...moved });
    touch = 'none';
  }

  return {
    down(): void {
      isSecondTouch = tapTimer !== undefined;
      stopTimers();
      touch = 'undecided';
      holdTimer = setTimeout(() => {
        cancel();
        tell({ type: 'longPress' });
      }, LONG_PRESS);
    },

    move(dx: number, dy: number): void {
      if (touch === 'undecided' && Math.max(Math.abs(dx), Math.abs(dy)) > DRAG_THRESHOLD) {
        stopTimers();
        touch = 'dragging';
      }
      moved = { dx, dy };
      if (touch === 'dragging') tell({ type: 'drag', ...moved });
    },

    up(): void {
      const isTap = touch === 'undecided';
      cancel();
      if (!isTap) return;
      if (isSecondTouch) tell({ type: 'doubleTap' });
      else {
        tapTimer = setTimeout(() => {
          stopTimers();
          tell({ type: 'tap' });
        }, DOUBLE_TAP_WINDOW);
      }
    },

    cancel,
  };
}

/** How a row of the conversation list answers to a finger. */

export const OPEN_OFFSET = -228;
const HALF_OPEN = OPEN_OFFSET / 2;
/** Points of movement before a touch counts as a gesture. */
const SLOP = 12;
/** Points per millisecond: a fling. */
const FLING = 0.3;

export type SwipeDirection = 'pending' | 'horizontal' | 'vertical';

/** Once decided, a touch keeps its direction, so that the list and the row don't fight. */
export function resolveSwipeDirection(
  known: SwipeDirection,
  dx: number,
  dy: number,
): SwipeDirection {
  const [across, down] = [Math.abs(dx), Math.abs(dy)];
  if (known !== 'pending') return known;
  if (Math.max(across, down) < SLOP) return 'pending';
  if (down >= across) return 'vertical';
  return across > 1.2 * down ? 'horizontal' : 'pending';
}

/** Where a released row comes to rest: open or closed. */
export function getSwipeTarget(release: {
  offset: number;
  dx: number;
  vx: number;
  wasOpen: boolean;
}): number {
  const { offset, dx, vx, wasOpen } = release;
  if (wasOpen && Math.abs(dx) < SLOP) return 0;
  if (vx > FLING && dx > SLOP) return 0;
  if (offset < HALF_OPEN) return OPEN_OFFSET;
  return vx < -FLING && dx < -SLOP ? OPEN_OFFSET : 0;
}

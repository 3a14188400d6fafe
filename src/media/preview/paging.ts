/** Where the strip of pages stands. Page i is in view at the offset -i × width. */
import { clamp } from '../../core/clamp';

interface Strip {
  index: number;
  count: number;
  width: number;
}

/** Points per millisecond. */
const FLICK = 0.6;

/** During a swipe: at most the neighbour shows, and nothing beyond the first or the last page. */
export function clampCarouselTranslate(offset: number, { index, count, width }: Strip): number {
  const [first, last] = [clampPage(index - 1, count), clampPage(index + 1, count)];
  return clamp(offset, -last * width, -first * width) || 0;
}

export function resolvePageAfterSwipe(dx: number, vx: number, { index, count, width }: Strip) {
  const isLeftward = dx < -width / 4 || vx < -FLICK;
  const isRightward = dx > width / 4 || vx > FLICK;
  return clampPage(index + (isLeftward ? 1 : isRightward ? -1 : 0), count);
}

export const clampPage = (index: number, count: number) => clamp(index, 0, Math.max(0, count - 1));

/** Numbered pages, which count from 1. */
import { clamp } from '../../src/core/clamp';
import { asNumber } from '../../src/core/read';

const USUAL_PAGE = 20;
const LARGEST_PAGE = 500;

/** The page that a request's body or query asks for. */
export function pageOf<Item>(
  items: readonly Item[],
  { pageNo, pageSize }: { pageNo?: unknown; pageSize?: unknown },
): { data: Item[]; total: number } {
  const size = readCount(pageSize, USUAL_PAGE, LARGEST_PAGE);
  const start = (readCount(pageNo, 1, Number.MAX_SAFE_INTEGER) - 1) * size;
  return { data: items.slice(start, start + size), total: items.length };
}

export const readCount = (value: unknown, fallback: number, most: number): number =>
  clamp(Math.trunc(asNumber(value) ?? fallback), 1, most);

import { inOneTurn } from './turns';

/**
 * Goes through what can be too much to be done at once: each step is a turn of its own. What the
 * same person wants besides comes in between.
 */
export async function bySteps<Item, Result>(
  items: Iterable<Item>,
  step: (item: Item) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  for (const item of items) await inOneTurn(() => void results.push(step(item)));
  return results;
}

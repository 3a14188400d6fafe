import { nextTurn } from './turns';

/** Goes through what can be too much to be done at once: each step is a turn of its own. */
export async function bySteps<Item, Result>(
  items: Iterable<Item>,
  step: (item: Item) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  for (const item of items) {
    results.push(step(item));
    await nextTurn();
  }
  return results;
}

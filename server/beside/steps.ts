import { setImmediate as others } from 'node:timers/promises';
import { createTurns } from './turns';

const inTurn = createTurns(1);

/**
 * Goes through what can be too much to be done at once: between two steps, all that waits for the
 * service gets its turn.
 */
export const bySteps = <Item, Result>(items: Iterable<Item>, step: (item: Item) => Result) =>
  inTurn(async () => {
    const results: Result[] = [];
    for (const item of items) {
      results.push(step(item));
      await others();
    }
    return results;
  });

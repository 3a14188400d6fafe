import { setImmediate as othersTurn } from 'node:timers/promises';
import { throughAll } from './ticking';

test('what all people have kept is gone through in order, with turns for others between', async () => {
  const all = Array.from({ length: 120 }, (_, index) => index);
  const seen: number[] = [];
  throughAll({ log: () => {} }, all, item => seen.push(item));
  expect(seen.length).toBeLessThan(all.length);
  while (seen.length < all.length) await othersTurn();
  expect(seen).toEqual(all);
});

import { Refusal } from '../refusal';

const MOST_WAITING = 100;

/** Runs so many at once; the others wait for their turn, and are refused when too many do. */
export function createTurns(atOnce: number) {
  const waiting: (() => void)[] = [];
  let running = 0;

  return async <Result>(work: () => Promise<Result>): Promise<Result> => {
    if (running < atOnce) running += 1;
    else if (waiting.length < MOST_WAITING) await new Promise<void>(go => waiting.push(go));
    else throw new Refusal('000503', '当前使用人数较多，请稍后再试', 503);
    try {
      return await work();
    } finally {
      const next = waiting.shift();
      // It takes over this place.
      if (next) next();
      else running -= 1;
    }
  };
}

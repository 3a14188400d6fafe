import type { Context } from './context';

const PERIOD = 15_000;

/**
 * Calls `act` for each stretch of time as it passes, without gap or overlap (`after` itself belongs
 * to the stretch before). Returns what stops it.
 */
export function asTimePasses(
  { now, log }: Context,
  act: (after: number, until: number) => void,
): () => void {
  let last = now();
  const timer = setInterval(() => {
    const after = last;
    last = Math.max(after, now());
    try {
      act(after, last);
    } catch (error) {
      log(`timed work failed: ${error}`);
    }
  }, PERIOD);
  timer.unref();
  return () => clearInterval(timer);
}

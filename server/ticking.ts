import type { Context } from './context';

const PERIOD = 15_000;
const AT_ONCE = 50;

/** For a timer: what `act` throws would end the process, since nobody waits for it. */
export const timed =
  ({ log }: Pick<Context, 'log'>, act: () => void) =>
  (): void => {
    try {
      act();
    } catch (error) {
      log(`timed work failed: ${error instanceof Error ? error.stack : error}`);
    }
  };

/** Goes through what all people have kept. Between a few of them everybody else gets a turn. */
export function throughAll<Item>(
  context: Pick<Context, 'log'>,
  items: readonly Item[],
  act: (item: Item) => void,
): void {
  items.slice(0, AT_ONCE).forEach(act);
  const others = items.slice(AT_ONCE);
  if (others.length > 0) setImmediate(timed(context, () => throughAll(context, others, act)));
}

/**
 * Calls `act` for each stretch of time as it passes, without gap or overlap (`after` itself belongs
 * to the stretch before). Returns what stops it.
 */
export function asTimePasses(
  context: Context,
  act: (after: number, until: number) => void,
): () => void {
  let last = context.now();
  const pass = () => {
    const after = last;
    last = Math.max(after, context.now());
    act(after, last);
  };
  const timer = setInterval(timed(context, pass), PERIOD).unref();
  return () => clearInterval(timer);
}

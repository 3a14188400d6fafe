/**
 * One run at a time. Every call is answered by a run that begins after it, and calls that wait
 * share one: for work that reads what has changed.
 */
export function coalesced<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let running: Promise<unknown> = Promise.resolve();
  let next: Promise<Result> | undefined;
  return () => {
    next ??= running.then(() => {
      next = undefined;
      const result = run();
      running = result.catch(() => {});
      return result;
    });
    return next;
  };
}

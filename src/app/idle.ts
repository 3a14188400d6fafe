/** Runs something once the app has nothing better to do. Returns the function that calls it off. */
export function whenIdle(run: () => void): () => void {
  const handle = requestIdleCallback(run, { timeout: 5000 });
  return () => cancelIdleCallback(handle);
}

/** Fetches their code, one after the other. What fails is fetched again when it opens. */
export const preloadWhenIdle = (screens: readonly { preload(): Promise<void> }[]) =>
  whenIdle(async () => {
    for (const { preload } of screens) await preload().catch(() => {});
  });

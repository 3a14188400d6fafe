/** Runs something once the app has nothing better to do. Returns the function that calls it off. */
export function whenIdle(run: () => void): () => void {
  const handle = requestIdleCallback(run, { timeout: 5000 });
  return () => cancelIdleCallback(handle);
}

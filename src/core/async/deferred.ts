export interface Deferred {
  promise: Promise<void>;
  resolve(): void;
  reject(error: Error): void;
}

/** A wait that events end. Not every phone has `Promise.withResolvers`. */
export function deferred(): Deferred {
  let settlers = { resolve() {}, reject(_: Error) {} };
  const promise = new Promise<void>((resolve, reject) => {
    settlers = { resolve, reject };
  });
  // It may fail before anybody waits for it.
  promise.catch(() => {});
  return { promise, ...settlers };
}

/** Completes the copy from which public/offline.js opens the app. Files are stored, not run. */

/** Milliseconds. What the person is waiting for goes first. */
const HEAD_START = 2000;
const NEXT_ATTEMPT = 30_000;
/** Of a browser's six connections, the others stay the app's. */
const AT_ONCE = 2;

/** Tries until the copy is whole. Returns the function that calls it off. */
export function keepWholeApp(): () => void {
  // Metro's server has no such files, and a page on plain HTTP no caches, except on localhost.
  if (__DEV__ || !isSecureContext) return () => {};
  // Else a browser that runs short of room may delete it, with all messages. Firefox asks the person.
  void navigator.storage.persist();
  const stop = new AbortController();
  const attemptAfter = (delay: number) =>
    setTimeout(() => {
      if (!stop.signal.aborted) complete(stop.signal).catch(() => attemptAfter(NEXT_ATTEMPT));
    }, delay);
  attemptAfter(HEAD_START);
  return () => stop.abort();
}

async function complete(signal: AbortSignal): Promise<void> {
  const listed: string[] = await (await fetch('/files.json', { signal })).json();
  const files = new Set(listed.map(file => new URL(file, location.origin).href));
  // The service has another version by now, and this one still needs its own files.
  if ([...document.scripts].some(({ src }) => isOfBundler(src) && !files.has(src))) return;

  const copy = await caches.open('app');
  const kept = new Set((await copy.keys()).map(({ url }) => url).filter(isOfBundler));
  const missing = [...files.difference(kept)];
  const fetchMissing = async () => {
    for (let file = missing.pop(); file; file = missing.pop()) {
      // "no-store" goes past the worker, which would keep it a second time.
      await copy.add(new Request(file, { cache: 'no-store', priority: 'low', signal }));
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, fetchMissing));
  for (const old of kept.difference(files)) await copy.delete(old);
}

const isOfBundler = (address: string) =>
  ['assets', '_expo'].some(folder => address.startsWith(`${location.origin}/${folder}/`));

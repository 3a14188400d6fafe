/**
 * One tab has the database to itself. A second one is told that it has to wait, and its turn comes
 * when the first is closed. Rejects where the app can't keep anything: in some browsers' private
 * windows, and in browsers that can't write files.
 */
export async function claimInstance(onWaiting: () => void): Promise<void> {
  const folder = await navigator.storage.getDirectory();
  if (!('createWritable' in FileSystemFileHandle.prototype)) throw new Error('No files');
  const isFree = await new Promise<boolean>(resolve => {
    navigator.locks.request('app', { ifAvailable: true }, lock => {
      resolve(lock !== null);
      return lock && forEver;
    });
  });
  if (isFree) {
    setInterval(() => Array.fromAsync(folder.keys()).catch(() => {}), GLANCE);
    return;
  }
  onWaiting();
  await navigator.locks.request('app', () => {});
  // What this tab read when it opened is out of date by now: the tokens in it may be spent.
  location.reload();
  return forEver;
}

/** In a private window Chrome and Edge lose all files when nobody has looked for one in ten minutes. */
const GLANCE = 240_000;

/** The browser gives the lock back when the tab goes. */
const forEver = new Promise<never>(() => {});

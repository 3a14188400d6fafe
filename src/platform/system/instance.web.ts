/**
 * One tab has the database to itself. A second one is told that it has to wait, and its turn comes
 * when the first is closed. Rejects where the app can't keep anything: in some browsers' private
 * windows, and in browsers that can't write files.
 */
export async function claimInstance(onWaiting: () => void): Promise<void> {
  await navigator.storage.getDirectory();
  if (!('createWritable' in FileSystemFileHandle.prototype)) throw new Error('No files');
  const isFree = await new Promise<boolean>(resolve => {
    navigator.locks.request('app', { ifAvailable: true }, lock => {
      resolve(lock !== null);
      return lock && forEver;
    });
  });
  if (isFree) return;
  onWaiting();
  await navigator.locks.request('app', () => {});
  // What this tab read when it opened is out of date by now: the tokens in it may be spent.
  location.reload();
  return forEver;
}

/** The browser gives the lock back when the tab goes. */
const forEver = new Promise<never>(() => {});

declare const require: { unstable_resolveWorker(module: string): string };

/**
 * Fetched only when a database is opened: the first screen needs none. The library starts its worker
 * once, and would wait for ever for one whose script did not come. So that is fetched into the
 * browser's cache first, where a failure shows and the next attempt begins anew.
 */
export async function loadSqlite() {
  const worker = require.unstable_resolveWorker('../../../node_modules/expo-sqlite/web/worker');
  const reply = await fetch(worker);
  if (!reply.ok) throw new Error(`The database's worker was refused: ${reply.status}`);
  await reply.blob();
  return import('expo-sqlite');
}

/** The web's files share no memory between connections, and without that only a single one can keep a log. */
export const LOCKING = 'PRAGMA locking_mode = EXCLUSIVE;';

/**
 * Here it only says that a statement failed, and browsers don't tell how much room there is: whether
 * it was that shows when something else is written.
 */
export async function explainSqlite(error: unknown): Promise<unknown> {
  const folder = await navigator.storage.getDirectory();
  // A browser that runs short of room may delete all of it beneath the open app, which then shows and
  // sends nothing new. Begun anew it gets everything from the server.
  if (await isDeleted(folder)) location.reload();
  try {
    const file = await (await folder.getFileHandle(PROBE, { create: true })).createWritable();
    await file.write(new Uint8Array(250_000));
    await file.close();
    return error;
  } catch (problem) {
    return problem;
  } finally {
    await folder.removeEntry(PROBE).catch(() => {});
  }
}

async function isDeleted(folder: FileSystemDirectoryHandle): Promise<boolean> {
  try {
    const files = (await folder.getDirectoryHandle(DATABASES)).keys();
    // A private window that slept has lost the files only.
    return (await files.next()).done === true;
  } catch (error) {
    return (error as DOMException).name === 'NotFoundError';
  }
}

const PROBE = 'room-for-sqlite';
/** The library's name for it. */
const DATABASES = 'expo-sqlite';

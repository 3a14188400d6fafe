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

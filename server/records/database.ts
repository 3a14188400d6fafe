import { DatabaseSync } from 'node:sqlite';

/** Raised when older files no longer fit. The service keeps demonstration data, and migrates none. */
const LAYOUT = 2;

/** In memory without a file. Throws with what to do when the file is of another version. */
export function openDatabase(file = ':memory:'): DatabaseSync {
  const database = new DatabaseSync(file);
  const isNew = !database.prepare('SELECT 1 FROM sqlite_master').get();
  if (!isNew && database.prepare('PRAGMA user_version').get()?.user_version !== LAYOUT) {
    database.close();
    throw new Error(`${file} is of another version of the service. Delete it to begin anew.`);
  }
  database.exec(
    `PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA user_version = ${LAYOUT}`,
  );
  return database;
}

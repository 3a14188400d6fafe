import { DatabaseSync, type StatementSync } from 'node:sqlite';

/** Raised when older files can't be read on: they hold demonstration data, which may begin anew. */
const LAYOUT = 2;

/** In memory without a file. Throws with what to do when the file is of another version. */
export function openDatabase(file = ':memory:'): DatabaseSync {
  const database = new ReadableDatabase(file);
  // A second service on the same file would answer for phones that it doesn't know.
  database.exec('PRAGMA locking_mode = EXCLUSIVE');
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

/** Stores no integer that can't be read back: every list with that row would fail from then on. */
class ReadableDatabase extends DatabaseSync {
  override prepare(...asked: Parameters<DatabaseSync['prepare']>): StatementSync {
    const [sql] = asked;
    const statement = super.prepare(...asked);
    if (sql.trimStart().startsWith('SELECT')) return statement;
    for (const name of ['run', 'get', 'all', 'iterate'] as const) {
      const perform = statement[name].bind(statement) as (...values: unknown[]) => never;
      statement[name] = (...values: unknown[]) => {
        if (values.some(isTooLarge)) throw new RangeError(`A number that is too large for: ${sql}`);
        return perform(...values);
      };
    }
    return statement;
  }
}

const isTooLarge = (value: unknown) =>
  typeof value === 'number' && Math.abs(value) > Number.MAX_SAFE_INTEGER;

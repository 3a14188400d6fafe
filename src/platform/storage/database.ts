/** SQLite. The app's only connection; on the web it runs in a worker of expo-sqlite, on its own files. */
import type { SQLiteDatabase, SQLiteRunResult } from 'expo-sqlite';
import type { Database, Queries, SqlValue } from './database.types';
import { explainSqlite, LOCKING, loadSqlite } from './sqliteLibrary';

/** `onDamage` hears of what shows only while the file is in use. */
export async function openDatabase(name: string, onDamage?: () => void): Promise<Database> {
  const connection = await (await loadSqlite()).openDatabaseAsync(name);
  // With a write-ahead log small transactions take half the time, in a browser a tenth.
  // Many messages change the same pages again and again: a log of 16 MB copies them less often.
  // With "normal" no write waits for the disk, not even each typed letter of a draft. The file stays
  // whole, and only a phone that loses its power forgets its last moments.
  await connection
    .execAsync(
      `${LOCKING} PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;
       PRAGMA wal_autocheckpoint = 4000; PRAGMA cache_size = -32000`,
    )
    .catch(async error => {
      await connection.closeAsync();
      throw error;
    });
  const direct = queriesOf(connection);

  // One caller at a time: otherwise a stranger's statement could join a transaction and be rolled
  // back with it.
  let last: Promise<unknown> = Promise.resolve();
  const alone = <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work).catch(async error => {
      if (isDamaged(error)) onDamage?.();
      throw await explainSqlite(error);
    });
    last = result.catch(() => {});
    return result;
  };

  return {
    all: (sql, args) => alone(() => direct.all(sql, args)),
    first: (sql, args) => alone(() => direct.first(sql, args)),
    run: (sql, args) => alone(() => direct.run(sql, args)),
    transaction: work =>
      alone(async () => {
        await connection.execAsync('BEGIN');
        try {
          const result = await work(direct);
          await connection.execAsync('COMMIT');
          return result;
        } catch (error) {
          await connection.execAsync('ROLLBACK').catch(() => {});
          throw error;
        }
      }),
    close: () => alone(() => connection.closeAsync()),
  };
}

export async function deleteDatabase(name: string): Promise<void> {
  await (await loadSqlite()).deleteDatabaseAsync(name);
}

/** No later start would find the file whole again. In SQLite's words. */
export const isDamaged = (error: unknown) =>
  /not a database|disk image is malformed|malformed database schema/.test(String(error));

/** Reads all of the file. Rejects with what `isDamaged` knows. */
export async function requireWhole(database: Database): Promise<void> {
  const found = await database.first<{ integrity_check: string }>('PRAGMA integrity_check(1)');
  if (found?.integrity_check !== 'ok') throw new Error('database disk image is malformed');
}

function queriesOf(connection: SQLiteDatabase): Queries {
  return {
    all: <Row>(sql: string, args?: readonly (SqlValue | undefined)[]) =>
      connection.getAllAsync<Row>(sql, bound(args)),
    first: <Row>(sql: string, args?: readonly (SqlValue | undefined)[]) =>
      connection.getFirstAsync<Row>(sql, bound(args)),
    run: (sql, args): Promise<SQLiteRunResult> => connection.runAsync(sql, bound(args)),
  };
}

const bound = (args: readonly (SqlValue | undefined)[] = []): SqlValue[] =>
  args.map(value => value ?? null);

/** The one local database, shared by every account that signs in on this device. */

import { singleFlight } from '../../core/async/singleFlight';
import { StorageUtils } from '../../core/device/keyValue';
import { syncEmitter } from '../../core/events';
import { logDebug, logError, logWarn } from '../../core/log';
import {
  deleteDatabase,
  isDamaged,
  openDatabase,
  requireWhole,
} from '../../platform/storage/database';
import type { Database, Queries, SqlValue } from '../../platform/storage/database.types';
import { repairRows } from './repairRows';
import { ensureIndexes, ensureSchema } from './repairSchema';
import { DATABASE_NAME } from './schema';

let ready: Database | null = null;

export const sqliteService = {
  /**
   * Opens the database and repairs it; on an open one it only repairs again. Nobody else reaches
   * the file before that is done. When the rows can't be repaired it rejects, yet the database is
   * ready for use. Whoever opens it, everybody who found it closed hears of it.
   */
  init: singleFlight(async () => {
    if (ready) return repairRows(ready);
    const database = await open();
    try {
      await repairRows(database);
    } finally {
      ready = database;
      syncEmitter.emit('dbInitialized');
    }
  }),

  isReady: () => ready !== null,

  /** For whoever may come before the start-up has opened it. Repairs nothing again. */
  async ensureOpen(): Promise<void> {
    if (!ready) await sqliteService.init();
  },

  getDatabase(): Database {
    if (!ready) throw new Error('Database not initialized');
    return ready;
  },

  /** One statement; resolves to its rows. */
  executeSql: async <Row>(sql: string, args?: readonly SqlValue[]): Promise<Row[]> =>
    database().all(sql, args),

  transaction: async <Result>(work: (tx: Queries) => Promise<Result>): Promise<Result> =>
    database().transaction(work),

  async close(): Promise<void> {
    const database = ready;
    if (!database) return;
    ready = null;
    await database.close();
    logDebug('[SQLiteService] Database closed');
  },

  async deleteDatabase(): Promise<void> {
    await sqliteService.close();
    await deleteDatabase(DATABASE_NAME);
    logDebug('[SQLiteService] Database deleted');
  },
};

/** For the data-access objects. */
export const database = (): Database => sqliteService.getDatabase();

/** Runs a statement of whose outcome only a failure matters. */
export async function execute(sql: string, ...args: SqlValue[]): Promise<void> {
  await database().run(sql, args);
}

/** Kept beside the file: the next start looks whether it is whole. */
const DAMAGE = 'database_damaged';

async function open(): Promise<Database> {
  try {
    return await openFile().catch(async error => {
      if (!isDamaged(error)) throw error;
      // It would keep chats from opening, and every synchronisation from ending. What never went out is
      // lost with it, and what was deleted only here may return; the server has the rest.
      logError('[SQLiteService] The file is damaged, and begun anew');
      await deleteDatabase(DATABASE_NAME);
      return openFile();
    });
  } catch (error) {
    logError('[SQLiteService] Init failed:', error);
    throw error;
  }
}

async function openFile(): Promise<Database> {
  const database = await openDatabase(
    DATABASE_NAME,
    () => void StorageUtils.setString(DAMAGE, 'yes'),
  );
  try {
    if (await StorageUtils.getString(DAMAGE)) {
      await requireWhole(database);
      await StorageUtils.remove(DAMAGE);
    }
    await database.transaction(ensureSchema);
  } catch (error) {
    await database.close();
    throw error;
  }
  // On a full device a new one finds no room. Everything can be read without, only more slowly.
  await database
    .transaction(ensureIndexes)
    .catch(error => logWarn('[SQLiteService] Indexes are missing:', error));
  logDebug('[SQLiteService] Database initialized');
  return database;
}

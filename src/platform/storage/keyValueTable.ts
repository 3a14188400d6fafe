import AsyncStorage from '@react-native-async-storage/async-storage';
import { deleteDatabase, isDamaged, openDatabase } from './database';
import type { Database } from './database.types';
import type { KeyValueStore } from './keyValue.types';

const NAME = 'key-value.db';

let opening: Promise<Database> | undefined;

/** Small texts in a database of their own, which takes them in the order of the calls. */
export const keyValueTable: KeyValueStore = {
  async getItem(key) {
    const database = await open();
    const row = await database.first<{ value: string }>('SELECT value FROM item WHERE key = ?', [
      key,
    ]);
    return row?.value ?? null;
  },
  async setItem(key, value) {
    await (await open()).run('INSERT OR REPLACE INTO item VALUES (?, ?)', [key, value]);
  },
  async removeItem(key) {
    await (await open()).run('DELETE FROM item WHERE key = ?', [key]);
  },
  async clear() {
    await (await open()).run('DELETE FROM item');
  },
  async getAllKeys() {
    const rows = await (await open()).all<{ key: string }>('SELECT key FROM item');
    return rows.map(({ key }) => key);
  },
};

function open(): Promise<Database> {
  opening ??= openTable()
    .catch(async error => {
      if (!isDamaged(error)) throw error;
      // Else the app would ask for the person's consent at each start, and could never store it.
      await deleteDatabase(NAME);
      return openTable();
    })
    .catch(error => {
      opening = undefined;
      throw error;
    });
  return opening;
}

async function openTable(): Promise<Database> {
  const database = await openDatabase(NAME);
  try {
    await database.run(
      'CREATE TABLE IF NOT EXISTS item (key TEXT PRIMARY KEY, value TEXT NOT NULL)',
    );
    // Looks at every row: one that is damaged would show only when it is wanted.
    await database.first('SELECT COUNT(value) FROM item');
    await takeOver(database);
    return database;
  } catch (error) {
    await database.close();
    throw error;
  }
}

/** What a version without the table has stored. What can't be read there holds nothing up. */
async function takeOver(database: Database): Promise<void> {
  for (const key of await AsyncStorage.getAllKeys().catch(() => [])) {
    const value = await AsyncStorage.getItem(key).catch(() => null);
    if (value === null) continue;
    await database.run('INSERT OR IGNORE INTO item VALUES (?, ?)', [key, value]);
    await AsyncStorage.removeItem(key).catch(() => {});
  }
}

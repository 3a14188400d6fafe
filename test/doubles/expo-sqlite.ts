/** expo-sqlite on Node's own SQLite: as much of it as platform/database uses, equally asynchronous. */
import { mkdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';
import { setImmediate as nextTurn } from 'node:timers/promises';

export const defaultDatabaseDirectory = process.env.SQLITE_TEST_FOLDER ?? '';

export class SQLiteDatabase {
  private readonly database: DatabaseSync;

  constructor(path: string) {
    this.database = new DatabaseSync(path);
  }

  async execAsync(sql: string): Promise<void> {
    await nextTurn();
    this.database.exec(sql);
  }

  async runAsync(sql: string, args: SQLInputValue[] = []) {
    await nextTurn();
    const { changes, lastInsertRowid } = this.database.prepare(sql).run(...args);
    return { changes: Number(changes), lastInsertRowId: Number(lastInsertRowid) };
  }

  async getAllAsync(sql: string, args: SQLInputValue[] = []) {
    await nextTurn();
    return this.database
      .prepare(sql)
      .all(...args)
      .map(row => ({ ...row }));
  }

  async getFirstAsync(sql: string, args: SQLInputValue[] = []) {
    await nextTurn();
    const row = this.database.prepare(sql).get(...args);
    return row ? { ...row } : null;
  }

  async closeAsync(): Promise<void> {
    await nextTurn();
    this.database.close();
  }
}

export async function openDatabaseAsync(name: string): Promise<SQLiteDatabase> {
  mkdirSync(defaultDatabaseDirectory, { recursive: true });
  return new SQLiteDatabase(name === ':memory:' ? name : join(defaultDatabaseDirectory, name));
}

export async function deleteDatabaseAsync(name: string): Promise<void> {
  for (const suffix of ['', '-wal', '-shm', '-journal']) {
    rmSync(join(defaultDatabaseDirectory, name + suffix), { force: true });
  }
}

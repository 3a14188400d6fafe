/** Single values that belong to the database file, by key. */
import type { Queries } from '../../platform/storage/database.types';

export async function readConfig(queries: Queries, key: string): Promise<string | null> {
  const row = await queries.first<{ value: string }>('SELECT value FROM config WHERE key = ?', [
    key,
  ]);
  return row?.value ?? null;
}

export async function writeConfig(queries: Queries, key: string, value: string): Promise<void> {
  await queries.run('INSERT OR REPLACE INTO config (key, value) VALUES (?, ?)', [key, value]);
}

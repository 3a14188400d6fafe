/** Brings a database file of any age to the current schema. No table with a person's data is dropped. */
import { logDebug, logWarn } from '../../core/log';
import type { Queries } from '../../platform/storage/database.types';
import { readConfig, writeConfig } from './config';
import { SCHEMA, SCHEMA_VERSION, TABLES, type TableName } from './schema';

/**
 * Tables and their columns. To be run in one transaction: a new file takes ten times as long without.
 */
export async function ensureSchema(database: Queries): Promise<void> {
  const stored = await storedColumns(database);
  if (stored.get(TABLES.CONFIG)?.has('id')) {
    // The oldest versions kept one row with a number here; nothing of it is still of use.
    logDebug(`[SQLiteService] Converting legacy config table to v${SCHEMA_VERSION}`);
    await database.run('DROP TABLE config');
    stored.delete(TABLES.CONFIG);
  }
  for (const table of Object.values(TABLES)) {
    const columns = stored.get(table);
    if (columns) await addMissingColumns(database, table, columns);
    else await database.run(creationOf(table));
  }
  await writeVersion(database);
}

async function writeVersion(database: Queries): Promise<void> {
  const stored = await readConfig(database, 'version');
  if (stored === SCHEMA_VERSION) return;
  if (stored) {
    logDebug(
      `[SQLiteService] Applying non-destructive migration: stored=${stored}, current=${SCHEMA_VERSION}`,
    );
  }
  await writeConfig(database, 'version', SCHEMA_VERSION);
}

/** The column names of every table in the file. */
async function storedColumns(database: Queries): Promise<Map<string, Set<string>>> {
  const rows = await database.all<{ owner: string; name: string }>(
    `SELECT stored.name AS owner, info.name
     FROM sqlite_master AS stored, pragma_table_info(stored.name) AS info
     WHERE stored.type = 'table'`,
  );
  const tables = new Map<string, Set<string>>();
  for (const { owner, name } of rows) tables.set(owner, (tables.get(owner) ?? new Set()).add(name));
  return tables;
}

function creationOf(table: TableName): string {
  const { columns, constraint } = SCHEMA[table];
  const lines = Object.entries(columns).map(([name, type]) => `${name} ${sqlType(type)}`);
  return `CREATE TABLE ${table} (${[...lines, ...(constraint ? [constraint] : [])].join(', ')})`;
}

/** One table that can't be repaired must not keep the others from being so. */
async function addMissingColumns(
  database: Queries,
  table: TableName,
  stored: ReadonlySet<string>,
): Promise<void> {
  try {
    const { columns, added } = SCHEMA[table];
    for (const [column, type] of Object.entries({ ...columns, ...added })) {
      if (stored.has(column)) continue;
      await database.run(`ALTER TABLE ${table} ADD COLUMN ${column} ${addedType(type)}`);
      logDebug(`[SQLiteService] Added column ${table}.${column}`);
    }
  } catch (error) {
    logWarn(`[SQLiteService] ensureSchemaColumns ${table} failed:`, error);
  }
}

/** Rows that exist already need a value: SQLite refuses to add NOT NULL without a default. */
function addedType(type: string): string {
  const declared = sqlType(type);
  if (!declared.endsWith('NOT NULL')) return declared;
  return declared.startsWith('TEXT') ? 'TEXT' : `${declared} DEFAULT 0`;
}

/** An index that was made for other columns is made anew. */
export async function ensureIndexes(database: Queries): Promise<void> {
  const stored = await database.all<{ name: string; sql: string }>(
    "SELECT name, sql FROM sqlite_master WHERE type = 'index' AND sql IS NOT NULL",
  );
  const definitions = new Map(stored.map(({ name, sql }) => [name, sql]));
  for (const table of Object.values(TABLES)) {
    for (const [name, columns] of Object.entries(SCHEMA[table].indexes ?? {})) {
      const definition = `CREATE INDEX ${name} ON ${table} ${columns}`;
      if (definitions.get(name) === definition) continue;
      await database.run(`DROP INDEX IF EXISTS ${name}`);
      await database.run(definition);
    }
  }
}

const sqlType = (declaration: string) => declaration.replace(/^ID\b/, 'INTEGER');

/** Writing and reading many rows at once, with one bound JSON text that `json_each` takes apart. */
import { SCHEMA, type TableName } from './schema';

/** So many rows are written within some tens of milliseconds, also in a browser. */
const SLICE = 500;

/** Writes a list slice by slice; between two slices others reach the database. */
export async function inSlices<Item>(
  items: readonly Item[],
  write: (json: string, slice: readonly Item[]) => Promise<unknown>,
): Promise<void> {
  for (let start = 0; start < items.length; start += SLICE) {
    const slice = items.slice(start, start + SLICE);
    await write(JSON.stringify(slice), slice);
  }
}

/** What SELECT lists to take these members out of the objects of `json_each(?)`. */
export const fromJson = (members: readonly string[]) =>
  members.map(member => `value ->> '${member}'`).join(', ');

/** One such member, or the default of its column when it is missing. */
export function fromJsonOrDefault(table: TableName, column: string): string {
  const initial = / DEFAULT (\S+)/.exec(SCHEMA[table].columns[column] ?? '')?.[1];
  return `COALESCE(value ->> '${column}', ${initial ?? 'NULL'})`;
}

/** A condition on a column whose argument is the JSON text of a list. */
export const among = (column: string) => `${column} IN (SELECT value FROM json_each(?))`;

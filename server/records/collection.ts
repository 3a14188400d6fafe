/** Records of one kind, each kept whole as JSON: enough for what a phone can observe. */
import type { DatabaseSync } from 'node:sqlite';

export interface Collection<Item> {
  get(id: string): Item | undefined;
  /** In the order in which they were first put. Reads every record. */
  find(fits?: (item: Item) => boolean): Item[];
  /** Adds the record, or replaces the one with its id. */
  put(item: Item): Item;
  /** False when there was none. */
  remove(id: string): boolean;
}

/** `name` becomes a table's name: never one that a caller sent. */
export function collection<Item extends { id: string }>(
  database: DatabaseSync,
  name: string,
): Collection<Item> {
  database.exec(`CREATE TABLE IF NOT EXISTS "${name}" (id TEXT PRIMARY KEY, item TEXT NOT NULL)`);
  const one = database.prepare(`SELECT item FROM "${name}" WHERE id = ?`);
  const every = database.prepare(`SELECT item FROM "${name}" ORDER BY rowid`);
  const put = database.prepare(
    `INSERT INTO "${name}" VALUES (?, ?) ON CONFLICT DO UPDATE SET item = excluded.item`,
  );
  const remove = database.prepare(`DELETE FROM "${name}" WHERE id = ?`);
  const read = (row: { item?: unknown }): Item => JSON.parse(String(row.item));

  return {
    get(id) {
      const row = one.get(id);
      return row && read(row);
    },
    find: (fits = () => true) => every.all().map(read).filter(fits),
    put(item) {
      put.run(item.id, JSON.stringify(item));
      return item;
    },
    remove: id => remove.run(id).changes > 0,
  };
}

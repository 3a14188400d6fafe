/** Records of one kind, each kept whole as JSON: enough for what a phone can observe. */
import type { DatabaseSync } from 'node:sqlite';
import { Refusal } from '../replies';

export interface Collection<Item> {
  get(id: string): Item | undefined;
  /**
   * In the order in which they were first put. Reads every record, or only those that hold the text
   * `mentioned`, an id: what others keep then costs nothing.
   */
  find(fits?: (item: Item) => boolean, mentioned?: string): Item[];
  /** Adds the record, or replaces the one with its id. Refuses one that has grown too large. */
  put(item: Item): Item;
  /** False when there was none. */
  remove(id: string): boolean;
}

/** Characters, as JSON: lists in a record grow with each request. */
const LARGEST_RECORD = 500_000;

/** `name` becomes a table's name: never one that a caller sent. */
export function collection<Item extends { id: string }>(
  database: DatabaseSync,
  name: string,
  largest = LARGEST_RECORD,
): Collection<Item> {
  database.exec(`CREATE TABLE IF NOT EXISTS "${name}" (id TEXT PRIMARY KEY, item TEXT NOT NULL)`);
  const one = database.prepare(`SELECT item FROM "${name}" WHERE id = ?`);
  const some = database.prepare(
    `SELECT item FROM "${name}" WHERE instr(item, ?) > 0 ORDER BY rowid`,
  );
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
    find: (fits = () => true, mentioned = '') => some.all(mentioned).map(read).filter(fits),
    put(item) {
      const json = JSON.stringify(item);
      if (json.length > largest) throw new Refusal('000413', '内容过多，无法保存');
      put.run(item.id, json);
      return item;
    },
    remove: id => remove.run(id).changes > 0,
  };
}

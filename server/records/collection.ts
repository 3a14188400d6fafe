/** Records of one kind, each kept whole as JSON: enough for what a phone can observe. */
import type { DatabaseSync } from 'node:sqlite';
import { Refusal } from '../replies';

interface Collection<Item> {
  get(id: string): Item | undefined;
  /**
   * In the order in which they were first put. Reads every record, or only those that hold the text
   * `mentioned`, an id: what others keep then costs nothing.
   */
  find(fits?: (item: Item) => boolean, mentioned?: string): Item[];
  /** Of all records, in the same order. */
  ids(): string[];
  /** Adds the record, or replaces the one with its id. Refuses what would grow too large. */
  put(item: Item): Item;
  /** False when there was none. */
  remove(id: string): boolean;
}

/** One whose records each belong to somebody. */
export interface OwnedCollection<Item> extends Collection<Item> {
  /** All that is theirs, in the same order. However much others keep, it isn't looked at. */
  of(owner: string | number, mentioned?: string): Item[];
}

interface Limits<Item> {
  /** Characters of a record, as JSON: lists in it grow with each request. */
  largest?: number;
  /**
   * The member that says whose a record is. Lists are picked from everybody's records, so each has a
   * share, which nobody can outgrow at the cost of the others.
   */
  owner?: keyof Item & string;
  /** Bytes that a record may always grow by. What is added to a list in it has to be larger. */
  smallChange?: number;
}

const LARGEST_RECORD = 500_000;
const SHARE = { records: 10_000, bytes: 20_000_000 };

/** `name` and `owner` become names in the database: never what a caller sent. */
export function collection<Item extends { id: string }>(
  database: DatabaseSync,
  name: string,
  limits: Limits<Item> & Required<Pick<Limits<Item>, 'owner'>>,
): OwnedCollection<Item>;
export function collection<Item extends { id: string }>(
  database: DatabaseSync,
  name: string,
  limits?: Limits<Item>,
): Collection<Item>;
export function collection<Item extends { id: string }>(
  database: DatabaseSync,
  name: string,
  { largest = LARGEST_RECORD, owner, smallChange = 40 }: Limits<Item> = {},
): OwnedCollection<Item> {
  database.exec(`CREATE TABLE IF NOT EXISTS "${name}" (id TEXT PRIMARY KEY, item TEXT NOT NULL)`);
  const outgrowsShare = owner && shareOf<Item>(database, name, owner);
  const one = database.prepare(`SELECT item FROM "${name}" WHERE id = ?`);
  const ids = database.prepare(`SELECT id FROM "${name}" ORDER BY rowid`);
  const some = database.prepare(
    `SELECT item FROM "${name}" WHERE instr(item, ?) > 0 ORDER BY rowid`,
  );
  const owned = database.prepare(
    `SELECT item FROM "${name}" WHERE ${owner ? whose(owner) : 'id'} = ? AND instr(item, ?) > 0
     ORDER BY rowid`,
  );
  const put = database.prepare(
    `INSERT INTO "${name}" VALUES (?, ?) ON CONFLICT DO UPDATE SET item = excluded.item`,
  );
  const sizeOf = database.prepare(`SELECT octet_length(item) AS bytes FROM "${name}" WHERE id = ?`);
  const remove = database.prepare(`DELETE FROM "${name}" WHERE id = ?`);
  const read = (row: { item?: unknown }): Item => JSON.parse(String(row.item));

  /** What is there can still be marked as done, however large it is. */
  function isSmallChange(id: string, json: string): boolean {
    const before = sizeOf.get(id);
    return !!before && Buffer.byteLength(json) <= Number(before.bytes) + smallChange;
  }

  return {
    get(id) {
      const row = one.get(id);
      return row && read(row);
    },
    find: (fits = () => true, mentioned = '') => some.all(mentioned).map(read).filter(fits),
    ids: () => ids.all().map(({ id }) => String(id)),
    of: (whom, mentioned = '') => owned.all(String(whom), mentioned).map(read),
    put(item) {
      const json = JSON.stringify(item);
      // All that is the owner's is counted only when it grows.
      if (!isSmallChange(item.id, json)) {
        if (json.length > largest) throw new Refusal('000413', '内容过多，无法保存');
        if (outgrowsShare?.(item, json)) throw new Refusal('000413', '已达上限，请先删除一些');
      }
      put.run(item.id, json);
      return item;
    },
    remove: id => remove.run(id).changes > 0,
  };
}

/** In SQL. Just so, the index of shares finds it. */
const whose = (owner: string) => `CAST(item ->> '$.${owner}' AS TEXT)`;

/** Tells whether a record's owner would have too much with it. */
function shareOf<Item extends { id: string }>(
  database: DatabaseSync,
  name: string,
  owner: keyof Item & string,
) {
  const size = 'octet_length(item)';
  database.exec(
    `CREATE INDEX IF NOT EXISTS "${name}_share" ON "${name}" (${whose(owner)}, ${size}, id)`,
  );
  const others = database.prepare(
    `SELECT count(*) AS records, total(${size}) AS bytes FROM "${name}" WHERE ${whose(owner)} = ? AND id <> ?`,
  );
  return (item: Item, json: string): boolean => {
    const { records, bytes } = others.get(String(item[owner]), item.id) ?? {};
    return (
      Number(records) >= SHARE.records || Number(bytes) + Buffer.byteLength(json) > SHARE.bytes
    );
  };
}

import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { syncEmitter } from '../../core/events';
import * as platform from '../../platform/storage/database';
import { keyValue } from '../../platform/storage/keyValue';
import { messageDAO } from '../messages/messageDAO';
import { friendDAO } from '../people/friendDAO';
import { writeConfig } from './config';
import { DATABASE_NAME, SCHEMA, SYNC_OWNER } from './schema';
import { sqliteService } from './sqliteService';

const { openDatabase } = platform;

afterEach(() => sqliteService.deleteDatabase());

const all = <Row>(sql: string) => sqliteService.getDatabase().all<Row>(sql);

/** A file as an older version left it: few columns, duplicates allowed, times of other forms. */
async function leaveOldFile(): Promise<void> {
  const old = await openDatabase(DATABASE_NAME);
  for (const sql of [
    'CREATE TABLE config (id INTEGER PRIMARY KEY, version INTEGER)',
    'INSERT INTO config VALUES (1, 5)',

    `CREATE TABLE im_message_send (id INTEGER PRIMARY KEY, msg_from TEXT NOT NULL,
       msg_to TEXT NOT NULL, cmd_id INTEGER, msg_seq TEXT, msg_content TEXT,
       send_time TEXT NOT NULL, msg_type INTEGER NOT NULL, finger_print TEXT NOT NULL UNIQUE)`,
    `INSERT INTO im_message_send (msg_from, msg_to, send_time, msg_type, finger_print) VALUES
       ('1', '2', '2024-05-01T20:03:04.567Z', 0, 'iso'),
       ('1', '2', '2024-05-01 10:03:04', 0, 'beijing'),
       ('1', '2', '1714528984000', 0, 'epoch'),
       ('1', '2', 'abcd-ef-ghTZ', 0, 'unreadable')`,

    `CREATE TABLE session (id INTEGER PRIMARY KEY, user_id TEXT NOT NULL, friend_id TEXT,
       group_id INTEGER, type INTEGER NOT NULL DEFAULT 0, content TEXT,
       msg_type INTEGER NOT NULL DEFAULT 0, unread_num INTEGER NOT NULL DEFAULT 0,
       updated_at TEXT, status INTEGER NOT NULL DEFAULT 1,
       nickname TEXT NOT NULL DEFAULT '', avatar TEXT NOT NULL DEFAULT '')`,
    `INSERT INTO session (id, user_id, friend_id, group_id, type, updated_at, status) VALUES
       (1, '1', '42', NULL, 0, '2024-05-01T10:00:00.000Z', 1),
       (2, '1', '42', NULL, 0, '2024-05-02T09:00:00.000Z', 1),
       (3, '1', '42', NULL, 0, '2024-05-09T09:00:00.000Z', 0),
       (4, '1', '43', NULL, 0, NULL, 1),
       (5, '1', '43', NULL, 0, NULL, 1),
       (6, '1', NULL, 42, 1, '2024-05-01 10:03:04', 1),
       (7, '1', '  ', NULL, 0, '2024-05-01T10:00:00.000Z', 1),
       (8, '9', '42', NULL, 0, '2024-05-01 10:03', 1)`,

    'CREATE TABLE friend (id INTEGER PRIMARY KEY, user_id TEXT NOT NULL, remark TEXT, updated_at TEXT)',
    "INSERT INTO friend (user_id, remark) VALUES ('1', 'no friend id'), ('1', 'none either')",

    'CREATE TABLE im_group (id INTEGER PRIMARY KEY, group_name TEXT)',
    "INSERT INTO im_group VALUES (1234567890123456789, 'Team')",
  ]) {
    await old.run(sql);
  }
  await old.close();
}

test('a file of an older version opens with nothing lost', async () => {
  await leaveOldFile();
  await sqliteService.init();

  expect(await all('SELECT finger_print, send_time FROM im_message_send ORDER BY id')).toEqual([
    { finger_print: 'iso', send_time: '2024-05-02 04:03:04' },
    { finger_print: 'beijing', send_time: '2024-05-01 10:03:04' },
    { finger_print: 'epoch', send_time: '1714528984000' },
    { finger_print: 'unreadable', send_time: 'abcd-ef-ghTZ' },
  ]);
  // One conversation for each user and peer: the visible one, then the latest, then the newest row.
  expect(await all('SELECT id, updated_at FROM session ORDER BY id')).toEqual([
    { id: 2, updated_at: '2024-05-02T09:00:00.000Z' },
    { id: 5, updated_at: null },
    { id: 6, updated_at: '2024-05-01T02:03:04.000Z' },
    { id: 8, updated_at: '2024-05-01 10:03' },
  ]);
  expect(await all('SELECT remark, customer_status FROM friend')).toHaveLength(2);
  // Nobody could be reached by these. The server's list brings the friends anew.
  expect(await friendDAO.getAllFriends('1')).toEqual([]);
  expect(await all('SELECT CAST(id AS TEXT) AS id, group_name, deleted FROM im_group')).toEqual([
    { id: '1234567890123456789', group_name: 'Team', deleted: 0 },
  ]);
  expect(await all("SELECT value FROM config WHERE key = 'version'")).toEqual([{ value: '7' }]);
});

test.each([
  ['before there was a status', []],
  [
    'that were given a status later',
    ['ALTER TABLE im_message_send ADD COLUMN local_status INTEGER NOT NULL DEFAULT 0'],
  ],
  [
    'that the server has named',
    ["ALTER TABLE im_message_send ADD COLUMN server_id TEXT DEFAULT '7'"],
  ],
])('messages %s find their chat, and none passes for unsent', async (_, changes) => {
  await leaveOldFile();
  const old = await openDatabase(DATABASE_NAME);
  for (const change of changes) await old.run(change);
  await old.run(
    `INSERT INTO im_message_send (msg_from, msg_to, msg_seq, send_time, msg_type, finger_print) VALUES
       ('10-4', '9', '1714528984000000001', '2024-05-01 10:03:04', 0, 'received'),
       ('10', '9', '1714528984000', '2024-05-01 10:03:04', 0, 'received while the app was open'),
       ('10', '9', NULL, '2024-05-01 10:03:04', 0, 'received without a sequence'),
       ('9-4', '10', '1714528985000', '2024-05-01 10:03:05', 0, 'sent'),
       ('9', '10', '1714528986000000001', '2024-05-01 10:03:06', 0, 'sent and numbered')`,
  );
  await old.close();
  await sqliteService.init();

  await writeConfig(sqliteService.getDatabase(), SYNC_OWNER, '9');
  const messages = await messageDAO.getMessagesByCombineId('9-10');
  expect(messages.map(row => row.local_status)).toEqual([1, 1, 1, 1, 1]);
  expect(await messageDAO.getMinSeqByCombineId('9-10')).toBe('1714528984000000001');
});

test('an old file ends with the columns and indexes of a new one, and later starts change nothing', async () => {
  const columns = () =>
    all<{ owner: string; name: string }>(
      `SELECT stored.name AS owner, info.name FROM sqlite_master AS stored,
         pragma_table_info(stored.name) AS info
       WHERE stored.type = 'table' AND stored.name NOT LIKE 'sqlite_%' ORDER BY 1, 2`,
    );
  const indexes = () =>
    all("SELECT name, sql FROM sqlite_master WHERE type = 'index' AND sql IS NOT NULL ORDER BY 1");
  await sqliteService.init();
  const fresh = { columns: await columns(), indexes: await indexes() };
  expect(new Set(fresh.columns.map(({ owner }) => owner)).size).toBe(Object.keys(SCHEMA).length);
  await sqliteService.deleteDatabase();

  await leaveOldFile();
  await sqliteService.init();
  expect({ columns: await columns(), indexes: await indexes() }).toEqual(fresh);

  await sqliteService
    .getDatabase()
    .run(
      "UPDATE im_message_send SET send_time = '2024-05-01T20:00:00Z' WHERE finger_print = 'iso'",
    );
  const before = await all('PRAGMA schema_version');
  await sqliteService.close();
  await sqliteService.init();
  expect(await all('PRAGMA schema_version')).toEqual(before);
  expect(await all("SELECT send_time FROM im_message_send WHERE finger_print = 'iso'")).toEqual([
    { send_time: '2024-05-01T20:00:00Z' },
  ]);
});

test('an update opens also where there is no room for its changes, with all that groups have said', async () => {
  await sqliteService.init();
  const message = { msg_from: '2', msg_to: '9', group_id: '9', msg_type: 0, local_status: 1 };
  await messageDAO.batchInsert(
    Array.from({ length: 500 }, (_, n) => ({
      ...message,
      finger_print: `m${n}`,
      msg_seq: String(n),
      send_time: '2025-03-04 23:05:00',
    })),
  );
  await writeConfig(sqliteService.getDatabase(), SYNC_OWNER, '1798396528543000000');
  for (const sql of [
    "INSERT INTO session (user_id, group_id, type) VALUES ('1798396528543000000', 9, 1)",
    'UPDATE im_message_send SET readers = NULL',
    "DELETE FROM config WHERE key = 'message_readers_v1'",
    'DROP INDEX idx_msg_time',
    'VACUUM',
  ]) {
    await sqliteService.getDatabase().run(sql);
  }
  const [{ size } = { size: 0 }] = await all<{ size: number }>(
    'SELECT page_count AS size FROM pragma_page_count',
  );
  await sqliteService.close();

  const full = await openDatabase(DATABASE_NAME);
  await full.run(`PRAGMA max_page_count = ${size}`);
  jest.spyOn(platform, 'openDatabase').mockResolvedValueOnce(full);
  jest.spyOn(console, 'warn').mockImplementation();
  await sqliteService.init().catch(() => {});
  expect(await messageDAO.getMessagesByGroupId('9', 1, 20)).toHaveLength(20);
});

test('nobody reaches the database before it is repaired', async () => {
  await leaveOldFile();
  const opening = sqliteService.init();
  expect(sqliteService.init()).toBe(opening);
  expect(sqliteService.isReady()).toBe(false);
  expect(() => sqliteService.getDatabase()).toThrow('Database not initialized');
  await opening;
  expect(sqliteService.isReady()).toBe(true);
});

test('a file that can’t be used fails the start, and a later start can succeed', async () => {
  const broken = await openDatabase(DATABASE_NAME);
  await broken.run('CREATE VIEW config AS SELECT 1 AS value');
  await broken.close();
  jest.spyOn(console, 'error').mockImplementation();
  const hear = jest.fn();
  const stop = syncEmitter.on('dbInitialized', hear);

  await expect(sqliteService.init()).rejects.toThrow();
  expect([sqliteService.isReady(), hear.mock.calls.length]).toEqual([false, 0]);

  await sqliteService.deleteDatabase();
  await sqliteService.init();
  expect([sqliteService.isReady(), hear.mock.calls.length]).toEqual([true, 1]);
  stop();
});

test('a damaged file is begun anew: at once, or at the next start where the damage shows only in use', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  const path = join(process.env.SQLITE_TEST_FOLDER ?? '', DATABASE_NAME);
  const read = () => all('SELECT * FROM im_message_send');
  await sqliteService.init();
  const [messages] = await all<{ page: number }>(
    "SELECT rootpage AS page FROM sqlite_master WHERE name = 'im_message_send'",
  );
  const start = ((messages?.page ?? 0) - 1) * 4096;
  await sqliteService.close();
  writeFileSync(path, readFileSync(path).fill('x', start, start + 4096));
  await sqliteService.init().catch(() => {});
  await expect(read()).rejects.toThrow('malformed');

  // A new file stays, also when the note of the damage can't be removed.
  const remove = jest.spyOn(keyValue, 'removeItem').mockRejectedValue(new Error('full'));
  await sqliteService.close();
  await sqliteService.init();
  expect(await read()).toEqual([]);
  const sent = `'1', '2', '2024-05-01 10:03:04', 0, 'new'`;
  await all(
    `INSERT INTO im_message_send (msg_from, msg_to, send_time, msg_type, finger_print) VALUES (${sent})`,
  );
  await sqliteService.close();
  await sqliteService.init();
  expect(await read()).toHaveLength(1);
  remove.mockRestore();

  await sqliteService.close();
  writeFileSync(path, 'x'.repeat(10_000));
  await sqliteService.init();
  expect(await read()).toEqual([]);
});

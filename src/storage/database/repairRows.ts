/** Brings the rows of older versions into today's form. Every step may run again at each start. */
import { extractPureUserId, generateCombineId } from '../../core/ids';
import type { Database, Queries } from '../../platform/storage/database.types';
import { readConfig, writeConfig } from './config';
import { type MessageRow, TABLES, type TableName } from './schema';

/** They may lack a peer or a key, stand twice, or have times of another form. */
export async function repairRows(database: Database): Promise<void> {
  await database.run(
    `DELETE FROM session
     WHERE TRIM(COALESCE(friend_id, '')) = '' AND TRIM(COALESCE(group_id, '')) = ''`,
  );
  for (const rule of UNIQUE_PEERS) await enforceUnique(database, rule);
  await rewriteOnce(
    database,
    'message_send_time_beijing_v1',
    `UPDATE im_message_send
     SET send_time = COALESCE(strftime('%Y-%m-%d %H:%M:%S', send_time, '+8 hours'), send_time)
     WHERE send_time GLOB '????-??-??T*Z'`,
  );
  await rewriteOnce(
    database,
    'session_updated_at_iso_v1',
    `UPDATE session
     SET updated_at = COALESCE(strftime('%Y-%m-%dT%H:%M:%fZ', updated_at, '-8 hours'), updated_at)
     WHERE updated_at GLOB '????-??-?? ??:??:??'`,
  );
  await rewriteOnce(database, 'message_combine_id_v1', fillCombineIds);
  // What the server never numbered carries a time of 13 digits, or nothing. Where the server has named
  // the message, only longer sequences beside it tell that this is none.
  await rewriteOnce(
    database,
    'message_seq_local_v1',
    `UPDATE im_message_send SET seq_local = 1
     WHERE seq_local = 0 AND (LENGTH(msg_seq) = 13 OR COALESCE(msg_seq, '0') = '0')
       AND (server_id IS NULL OR (SELECT MAX(LENGTH(msg_seq)) FROM im_message_send) > 13)`,
  );
  // An older version gave status 0 to all that had been stored before there was one. What others have
  // sent is complete, and so is what the server has numbered or named, or whose device it has: else it
  // would be hidden as another account's unsent message, or offer to be sent again.
  await rewriteOnce(
    database,
    'message_received_status_v3',
    `UPDATE im_message_send SET local_status = 1
     WHERE local_status = 0
       AND (seq_local = 0 OR server_id IS NOT NULL OR INSTR(msg_from, '-')
         OR msg_from NOT IN (SELECT user_id FROM session))`,
  );
  // Until there were readers, a group's messages were for every account that had it in its list.
  await rewriteOnce(
    database,
    'message_readers_v1',
    `UPDATE im_message_send SET readers = COALESCE(accounts, '')
     FROM (SELECT DISTINCT group_id AS stored FROM im_message_send WHERE group_id IS NOT NULL)
     LEFT JOIN (
       SELECT group_id AS joined, GROUP_CONCAT(' ' || user_id || ' ', '') AS accounts
       FROM session WHERE group_id IS NOT NULL GROUP BY group_id
     ) ON joined = stored
     WHERE group_id = stored AND readers IS NULL`,
  );
}

/** Without its key, a one-to-one message belongs to no chat. */
async function fillCombineIds(database: Queries): Promise<void> {
  const withoutKey = "group_id IS NULL AND (combine_id IS NULL OR combine_id = '')";
  const pairs = await database.all<Pick<MessageRow, 'msg_from' | 'msg_to'>>(
    `SELECT DISTINCT msg_from, msg_to FROM im_message_send WHERE ${withoutKey}`,
  );
  const keys = pairs.map(({ msg_from, msg_to }) => [
    `${msg_from} ${msg_to}`,
    generateCombineId(extractPureUserId(msg_from), extractPureUserId(msg_to)),
  ]);
  await database.run(
    `UPDATE im_message_send
     SET combine_id = json_extract(?, '$.' || json_quote(msg_from || ' ' || msg_to))
     WHERE ${withoutKey}`,
    [JSON.stringify(Object.fromEntries(keys))],
  );
}

interface UniquePeer {
  index: string;
  table: TableName;
  peer: 'friend_id' | 'group_id';
  /** Only conversations of this type. */
  type?: 0 | 1;
  /** Of several rows with one peer, the first in this order stays. */
  order: string;
}

const VISIBLE_THEN_LATEST = "status DESC, COALESCE(updated_at, '') DESC, id DESC";
const UNIQUE_PEERS: readonly UniquePeer[] = [
  {
    index: 'idx_session_unique_friend',
    table: TABLES.SESSION,
    peer: 'friend_id',
    type: 0,
    order: VISIBLE_THEN_LATEST,
  },
  {
    index: 'idx_session_unique_group',
    table: TABLES.SESSION,
    peer: 'group_id',
    type: 1,
    order: VISIBLE_THEN_LATEST,
  },
  {
    index: 'idx_friend_unique_pair',
    table: TABLES.FRIEND,
    peer: 'friend_id',
    order: "deleted, COALESCE(updated_at, '') DESC, id DESC",
  },
];

/** Removes duplicates, then has the database refuse new ones. */
async function enforceUnique(database: Database, rule: UniquePeer): Promise<void> {
  const { index, table, peer, type, order } = rule;
  const rows = `WHERE ${type === undefined ? '' : `type = ${type} AND `}${peer} IS NOT NULL`;
  await database.run(
    `DELETE FROM ${table} WHERE id IN (
       SELECT id FROM (
         SELECT id, ROW_NUMBER() OVER (PARTITION BY user_id, ${peer} ORDER BY ${order}) AS place
         FROM ${table} ${rows}
       ) WHERE place > 1
     )`,
  );
  await database.run(
    `CREATE UNIQUE INDEX IF NOT EXISTS ${index} ON ${table} (user_id, ${peer})
     ${type === undefined ? '' : rows}`,
  );
}

/** The marker is written together with the change: a start that was cut off does it again. */
async function rewriteOnce(
  database: Database,
  marker: string,
  rewrite: string | ((tx: Queries) => Promise<void>),
): Promise<void> {
  await database.transaction(async tx => {
    if (await readConfig(tx, marker)) return;
    await (typeof rewrite === 'string' ? tx.run(rewrite) : rewrite(tx));
    await writeConfig(tx, marker, '1');
  });
}

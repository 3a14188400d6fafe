/** Lays the server's pages of conversations over the stored ones, which may be newer. */
import { generateCombineId } from '../../core/ids';
import type { Queries } from '../../platform/storage/database.types';
import type { SessionRow } from '../database/schema';
import { NEWEST_FIRST, wasDeleted } from '../messages/messageRows';
import { backfillPresentation } from './presentation';

/** A conversation as the server knows it. What is left out stays as it is stored. */
export type ServerSession = Pick<SessionRow, 'id' | 'user_id'> & Partial<SessionRow>;

/** The server's id takes over a conversation that was begun on this device. */
export async function storeServerSessions(
  tx: Queries,
  sessions: readonly ServerSession[],
): Promise<void> {
  const rows = sessions.map(session => ({
    ...session,
    friend_id: session.group_id ? null : session.friend_id || null,
    group_id: session.group_id || null,
  }));
  const json = JSON.stringify(rows);
  await tx.run(TAKE_OVER_ID, [json]);
  await correctTimes(tx, rows);
  await tx.run(STORE_PAGE, [json, new Date().toISOString()]);
  await backfillPresentation(tx, rows);
}

/**
 * A message that was written while the clock of this device was fast dates its conversation too
 * late: whatever the server says of it then seems outdated. Where the server's last message is the
 * newest here as well, the server's time holds.
 */
export async function correctTimes(
  queries: Queries,
  sessions: readonly Partial<SessionRow>[],
): Promise<void> {
  const rows = sessions.map(({ id, user_id = '', friend_id, msg_seq, updated_at }) => ({
    id,
    msg_seq,
    updated_at,
    combine_id: friend_id && generateCombineId(user_id, friend_id),
  }));
  await queries.run(CORRECT_TIMES, [JSON.stringify(rows)]);
}

const newestSequence = (conversation: string) =>
  `(SELECT msg_seq FROM im_message_send WHERE ${conversation} ORDER BY ${NEWEST_FIRST} LIMIT 1)`;

const CORRECT_TIMES = `UPDATE session AS stored SET updated_at = value ->> 'updated_at'
  FROM json_each(?)
  WHERE stored.id = value ->> 'id' AND stored.updated_at > value ->> 'updated_at'
    AND value ->> 'msg_seq' = COALESCE(
      ${newestSequence('group_id = stored.group_id')},
      ${newestSequence("combine_id = value ->> 'combine_id' AND group_id IS NULL")}
    )`;

/** Joins a row of the page, in `value`, with the stored row of its conversation. */
const SAME_CONVERSATION = `stored.user_id = value ->> 'user_id'
  AND stored.friend_id IS value ->> 'friend_id' AND stored.group_id IS value ->> 'group_id'`;

const TAKE_OVER_ID = `UPDATE OR REPLACE session AS stored
  SET id = value ->> 'id', is_top = COALESCE(value ->> 'is_top', 0),
    mute = COALESCE(value ->> 'mute', 0)
  FROM json_each(?) WHERE ${SAME_CONVERSATION} AND stored.id <> value ->> 'id'`;

const given = (column: string) => `value ->> '${column}'`;
const givenOrStored = (column: string, initial: string) =>
  `COALESCE(${given(column)}, stored.${column}, ${initial})`;

/** An old page may come after a new message. */
const IS_OUTDATED = `stored.updated_at > ${given('updated_at')}`;
const ofLastMessage = (column: string, value: string) =>
  `IIF(${IS_OUTDATED}, stored.${column}, ${value})`;

/** The server still shows a message that was deleted here. Nobody should read it in the list. */
const IS_DELETED = wasDeleted('msg_seq', given('msg_seq'));
const shown = (column: string, initial: string) =>
  `IIF(${IS_DELETED}, COALESCE(stored.${column}, ${initial}),
    ${ofLastMessage(column, givenOrStored(column, initial))})`;

const PAGE_COLUMNS = {
  id: given('id'),
  user_id: given('user_id'),
  friend_id: given('friend_id'),
  group_id: given('group_id'),
  type: `COALESCE(${given('type')}, ${given('group_id')} IS NOT NULL)`,
  content: shown('content', "''"),
  msg_type: shown('msg_type', '0'),
  msg_seq: shown('msg_seq', "'0'"),
  unread_num: ofLastMessage('unread_num', givenOrStored('unread_num', '0')),
  updated_at: `MAX(COALESCE(stored.updated_at, ''), ${givenOrStored('updated_at', '?2')})`,
  status: `COALESCE(${given('status')}, 1)`,
  remark: `IIF(json_type(value, '$.remark') IS NULL, stored.remark, NULLIF(TRIM(${given('remark')}), ''))`,
  nickname: `COALESCE(NULLIF(${given('nickname')}, ''), stored.nickname, '')`,
  avatar: `COALESCE(NULLIF(${given('avatar')}, ''), stored.avatar, '')`,
  // Commands of the user set them, and they have versions; a page may be older than they are.
  is_top: `COALESCE(stored.is_top, ${given('is_top')}, 0)`,
  mute: `COALESCE(stored.mute, ${given('mute')}, 0)`,
  sorts: givenOrStored('sorts', '0'),
  pending: givenOrStored('pending', '0'),
  tip: givenOrStored('tip', '0'),
  draft: givenOrStored('draft', 'NULL'),
  // Goes when the last message changes.
  extra: `IIF(${IS_DELETED}, stored.extra, ${ofLastMessage('extra', given('extra'))})`,
} satisfies Partial<Record<keyof SessionRow, string>>;

const STORE_PAGE = `INSERT INTO session (${Object.keys(PAGE_COLUMNS).join(', ')})
  SELECT ${Object.values(PAGE_COLUMNS).join(', ')}
  FROM json_each(?1) LEFT JOIN session AS stored ON ${SAME_CONVERSATION}
  WHERE true
  ON CONFLICT DO UPDATE SET ${Object.keys(PAGE_COLUMNS)
    .map(column => `${column} = excluded.${column}`)
    .join(', ')}`;

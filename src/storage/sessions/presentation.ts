/**
 * Copies the name and picture of friends and groups into their conversations. "Refresh" takes over
 * what the friend or group has now and never blanks a value; "backfill" only fills blank ones.
 *
 * Each function takes one id or a list: a bulk write ends with one call for all its conversations.
 */
import type { Queries } from '../../platform/storage/database.types';
import { among } from '../database/bulk';

type Ids = string | readonly string[];

export async function refreshSingleSessionPresentation(
  queries: Queries,
  userId: string,
  friendIds: Ids,
): Promise<void> {
  await queries.run(
    `UPDATE session SET
       remark = ${filled('friend.remark')},
       nickname = ${firstFilled('friend.nickname', 'friend.name', 'session.nickname')},
       avatar = ${firstFilled('friend.avatar', 'session.avatar')}
     FROM friend
     WHERE ${SINGLE} AND ${ITS_FRIEND}`,
    [userId, jsonList(friendIds)],
  );
}

export async function backfillSingleSessionPresentation(
  queries: Queries,
  userId: string,
  friendIds: Ids,
): Promise<void> {
  await queries.run(
    `UPDATE session SET
       remark = ${firstFilled('session.remark', ofFriend('remark'), 'NULL')},
       nickname = ${firstFilled('session.nickname', ofFriend('nickname'), ofFriend('name'), "''")},
       avatar = ${firstFilled('session.avatar', ofFriend('avatar'), "''")}
     WHERE ${SINGLE}`,
    [userId, jsonList(friendIds)],
  );
}

/** The conversations of every user on this device: groups are stored once for all. */
export async function refreshGroupSessionPresentation(
  queries: Queries,
  groupIds: Ids,
): Promise<void> {
  await queries.run(
    `UPDATE session SET
       nickname = ${firstFilled('im_group.group_name', 'session.nickname')},
       avatar = ${firstFilled('im_group.avatar', 'session.avatar')}
     FROM im_group
     WHERE ${GROUP} AND ${ITS_GROUP}`,
    [jsonList(groupIds)],
  );
}

export async function backfillGroupSessionPresentation(
  queries: Queries,
  groupIds: Ids,
): Promise<void> {
  await queries.run(
    `UPDATE session SET
       nickname = ${firstFilled('session.nickname', ofGroup('group_name'), "''")},
       avatar = ${firstFilled('session.avatar', ofGroup('avatar'), "''")}
     WHERE ${GROUP}`,
    [jsonList(groupIds)],
  );
}

/** After a bulk write: all its conversations, whoever they are with. */
export async function backfillPresentation(
  queries: Queries,
  conversations: readonly { user_id: string; friend_id: string | null; group_id?: string | null }[],
): Promise<void> {
  const groupIds = conversations.flatMap(({ group_id }) => group_id ?? []);
  if (groupIds.length > 0) await backfillGroupSessionPresentation(queries, groupIds);
  const friendIdsOf = new Map<string, string[]>();
  for (const { user_id, friend_id } of conversations) {
    if (!friend_id) continue;
    const friendIds = friendIdsOf.get(user_id);
    if (friendIds) friendIds.push(friend_id);
    else friendIdsOf.set(user_id, [friend_id]);
  }
  for (const [userId, friendIds] of friendIdsOf) {
    await backfillSingleSessionPresentation(queries, userId, friendIds);
  }
}

const SINGLE = `session.type = 0 AND session.user_id = ? AND ${among('session.friend_id')}`;
const ITS_FRIEND = `friend.user_id = session.user_id AND friend.friend_id = session.friend_id
  AND friend.deleted = 0`;

const GROUP = `session.type = 1 AND ${among('session.group_id')}`;
const ITS_GROUP = 'im_group.id = session.group_id AND im_group.deleted = 0';

const ofFriend = (column: string) => `(SELECT friend.${column} FROM friend WHERE ${ITS_FRIEND})`;
const ofGroup = (column: string) => `(SELECT im_group.${column} FROM im_group WHERE ${ITS_GROUP})`;

/** The trimmed text, NULL when nothing is left of it. */
export const filled = (text: string) => `NULLIF(TRIM(${text}), '')`;

/** The first of the texts that is not blank; the last one as it is. */
export function firstFilled(...texts: string[]): string {
  const last = texts.pop();
  return `COALESCE(${texts.map(filled).join(', ')}, ${last})`;
}

const jsonList = (ids: Ids) => JSON.stringify(typeof ids === 'string' ? [ids] : ids);

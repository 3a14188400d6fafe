/** Friends of the signed-in user. Their names and pictures are copied into the conversations. */
import { syncEmitter } from '../../core/events';
import type { Queries } from '../../platform/storage/database.types';
import { fromJson, fromJsonOrDefault, inSlices } from '../database/bulk';
import { columnsOf, type FriendRow, SCHEMA, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';
import { backfillPresentation, refreshSingleSessionPresentation } from '../sessions/presentation';

/**
 * A write replaces the whole row: what is left out or blank takes its default. Only
 * `customer_status`, `tenant_id` and `role_id` stay as they are when they are not given.
 */
export type FriendInput = Pick<FriendRow, 'user_id' | 'friend_id'> & Partial<FriendRow>;

const FRIENDS = `SELECT ${columnsOf(TABLES.FRIEND)} FROM friend`;
export const BY_SHOWN_NAME = 'ORDER BY COALESCE(remark, nickname, name)';
const PAIR = 'user_id = ? AND friend_id = ?';

export const friendDAO = {
  insertOrUpdate: (friend: FriendInput) => store([friend], backfillPresentation),

  /** For one friend whose name or picture changed: the conversation takes them over. */
  insertOrUpdateAndRefreshSession: (friend: FriendInput) =>
    store([friend], tx => refreshSingleSessionPresentation(tx, friend.user_id, friend.friend_id)),

  batchInsertOrUpdate: (friends: readonly FriendInput[]) => store(friends, backfillPresentation),

  getAllFriends: (userId: string) => friendDAO.getFriendsByKeyword(userId, ''),

  /** Looks into name, nickname, remark and phone. The oldest versions stored friends without their ids. */
  getFriendsByKeyword: async (userId: string, keyword: string): Promise<FriendRow[]> =>
    database().all(
      `${FRIENDS} WHERE user_id = ? AND deleted = 0 AND customer_status <> 2
         AND friend_id IS NOT NULL AND INSTR(LOWER(${SEARCHED}), LOWER(?)) ${BY_SHOWN_NAME}`,
      [userId, keyword],
    ),

  /** Also somebody who is only a customer. */
  getFriendByFriendId: async (userId: string, friendId: string): Promise<FriendRow | null> =>
    database().first(`${FRIENDS} WHERE ${PAIR} AND deleted = 0`, [userId, friendId]),

  deleteAll: () => execute('DELETE FROM friend'),

  deleteByUserId: (userId: string, friendId: string) =>
    execute(`DELETE FROM friend WHERE ${PAIR}`, userId, friendId),

  /**
   * For the server's whole list: who is not in it is neither friend nor customer any more. A server
   * may list customers elsewhere: those have no `name`, which comes with this list.
   */
  deleteAllBut: (userId: string, friendIds: readonly string[]) =>
    execute(
      `DELETE FROM friend WHERE user_id = ? AND (customer_status <> 2 OR name IS NOT NULL)
         AND friend_id NOT IN (SELECT value FROM json_each(?))`,
      userId,
      JSON.stringify(friendIds),
    ),

  async updateRemark(userId: string, friendId: string, remark: string): Promise<void> {
    await database().transaction(async tx => {
      await tx.run(`UPDATE friend SET remark = NULLIF(?, '') WHERE ${PAIR}`, [
        remark,
        userId,
        friendId,
      ]);
      await refreshSingleSessionPresentation(tx, userId, friendId);
    });
    syncEmitter.emit('sessionsChanged');
  },

  updateStar: (userId: string, friendId: string, star: 0 | 1) =>
    execute(`UPDATE friend SET star_mark = ? WHERE ${PAIR}`, star, userId, friendId),

  /** The list goes by the status, in which the server says the same. */
  updateBlacklist: (userId: string, friendId: string, blacklisted: 0 | 1) =>
    execute(
      `UPDATE friend SET in_black_list = ?, status = ? WHERE ${PAIR}`,
      blacklisted,
      1 - blacklisted,
      userId,
      friendId,
    ),
};

/** One text of all of them, with a mark between that nobody types. */
const SEARCHED = ['name', 'nickname', 'remark', 'phone']
  .map(column => `COALESCE(${column}, '')`)
  .join(' || CHAR(10) || ');

async function store(
  friends: readonly FriendInput[],
  present: (tx: Queries, friends: readonly FriendInput[]) => Promise<void>,
): Promise<void> {
  if (friends.length === 0) return;
  const now = new Date().toISOString();
  await inSlices(friends, (json, slice) =>
    database().transaction(async tx => {
      await tx.run(STORE, [json, now]);
      await present(tx, slice);
    }),
  );
  syncEmitter.emit('sessionsChanged');
}

const KEY = ['id', 'user_id', 'friend_id', 'created_at', 'updated_at'];
const WRITTEN = Object.keys(SCHEMA.friend.columns).filter(column => !KEY.includes(column));

const KEPT: Record<string, string> = {
  customer_status: "COALESCE(value ->> 'customer_status', stored.customer_status, 0)",
  tenant_id: "COALESCE(value ->> 'tenant_id', stored.tenant_id)",
  role_id: "COALESCE(value ->> 'role_id', stored.role_id)",
};
const toStore = (column: string) =>
  KEPT[column] ?? `NULLIF(${fromJsonOrDefault(TABLES.FRIEND, column)}, '')`;

/** The whole list comes with each login: a row that says the same is not written again. */
const STORE = `INSERT INTO friend (user_id, friend_id, created_at, updated_at, ${WRITTEN.join(', ')})
  SELECT ${fromJson(['user_id', 'friend_id'])}, ?2, ?2, ${WRITTEN.map(toStore).join(', ')}
  FROM json_each(?1) LEFT JOIN friend AS stored
    ON stored.user_id = value ->> 'user_id' AND stored.friend_id = value ->> 'friend_id'
  WHERE true
  ON CONFLICT (user_id, friend_id) DO UPDATE SET
    ${WRITTEN.map(column => `${column} = excluded.${column}`).join(', ')}
  WHERE (${WRITTEN.map(column => `friend.${column}`).join(', ')})
    IS NOT (${WRITTEN.map(column => `excluded.${column}`).join(', ')})`;

/** Customers of the signed-in user: friends with a `customer_status`, 2 for those who are nothing else. */
import { inSlices } from '../database/bulk';
import { columnsOf, type FriendRow, TABLES } from '../database/schema';
import { database } from '../database/sqliteService';
import { BY_SHOWN_NAME } from './friendDAO';

export type CustomerInput = Pick<FriendRow, 'friend_id'> &
  Partial<Pick<FriendRow, 'nickname' | 'avatar' | 'customer_status' | 'tenant_id'>>;

export const customerDAO = {
  getCustomers: async (userId: string): Promise<FriendRow[]> =>
    database().all(
      `SELECT ${columnsOf(TABLES.FRIEND)} FROM friend
       WHERE user_id = ? AND deleted = 0 AND customer_status IN (1, 2) ${BY_SHOWN_NAME}`,
      [userId],
    ),

  /** Replaces these five columns and leaves all others, unlike a write of friends. */
  async upsertCustomers(userId: string, customers: readonly CustomerInput[]): Promise<void> {
    const now = new Date().toISOString();
    await inSlices(customers, json => database().run(STORE, [json, userId, now]));
  },
};

const STORE = `INSERT INTO friend
    (user_id, friend_id, nickname, avatar, customer_status, tenant_id, created_at, updated_at)
  SELECT ?2, value ->> 'friend_id', NULLIF(value ->> 'nickname', ''),
    NULLIF(value ->> 'avatar', ''), COALESCE(value ->> 'customer_status', 0),
    value ->> 'tenant_id', ?3, ?3
  FROM json_each(?1) WHERE true
  ON CONFLICT (user_id, friend_id) DO UPDATE SET
    nickname = excluded.nickname, avatar = excluded.avatar,
    customer_status = excluded.customer_status, tenant_id = excluded.tenant_id`;

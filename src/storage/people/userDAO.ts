/** The profile of whoever signed in last, so that the app can show it before the server answers. */
import { columnsOf, TABLES, type UserInfoRow } from '../database/schema';
import { database, execute } from '../database/sqliteService';

export type CachedUser = Pick<UserInfoRow, 'id'> & Partial<Omit<UserInfoRow, 'id' | 'update_time'>>;

const USERS = `SELECT ${columnsOf(TABLES.USER)} FROM user_info`;

export const userDAO = {
  /** Replaces the whole row: what is left out or empty is forgotten. */
  insertOrUpdate: (user: CachedUser) =>
    execute(
      `INSERT OR REPLACE INTO user_info
         (id, name, nickname, avatar, phone, email, username, account, extra, status, update_time)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      user.id,
      user.name || null,
      user.nickname || null,
      user.avatar || null,
      user.phone || null,
      user.email || null,
      user.username || null,
      user.account || null,
      user.extra || null,
      user.status ?? 1,
      Date.now(),
    ),

  getUserById: async (id: string): Promise<UserInfoRow | null> =>
    database().first(`${USERS} WHERE id = ?`, [id]),

  /** Whoever was written last. */
  getCurrentUser: async (): Promise<UserInfoRow | null> =>
    database().first(`${USERS} ORDER BY update_time DESC LIMIT 1`),

  deleteAll: () => execute('DELETE FROM user_info'),
};

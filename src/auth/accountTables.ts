/** The rows that belong to the signed-in account alone. Not imported before sign-in: it brings the database. */
import { logDebug } from '../core/log';
import { groupDAO, messageOutboxDAO, sqliteService, syncDAO, userDAO } from '../storage';
import { type UserProfile, useAuthStore } from './authStore';

const CLEAR = {
  本地用户缓存: () => userDAO.deleteAll(),
  消息发件箱: () => messageOutboxDAO.clear(),
  同步发件箱: () => syncDAO.clearOutbox(),
  群目录: () => groupDAO.deleteAll(),
};

export async function clearAccountTable(table: keyof typeof CLEAR): Promise<void> {
  await sqliteService.ensureOpen();
  await CLEAR[table]();
}

export async function storeProfile(user: UserProfile): Promise<void> {
  const { id, name, nickname, avatar, phone, email, username, account } = user;
  await sqliteService.ensureOpen();
  // Signed out while the database opened.
  if (useAuthStore.getState().user?.id !== id) return;
  await userDAO.insertOrUpdate({ id, name, nickname, avatar, phone, email, username, account });
}

/** The stored profile may be newer than the one in the session: pushes write only the former. */
export async function restoreCachedProfile(): Promise<void> {
  const row = await userDAO.getCurrentUser();
  const { isAuthenticated, user, updateUser } = useAuthStore.getState();
  if (!row || !user || !isAuthenticated) return;
  const isSameUser =
    String(user.id) === String(row.id) || (row.username && row.username === user.username);
  if (!isSameUser) return;
  const { id, name, nickname, avatar, phone, email } = row;
  updateUser({ id, name: name ?? '', nickname, avatar, phone, email });
  logDebug('[App] User profile updated from SQLite:', id);
}

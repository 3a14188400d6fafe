/** What runs once the person has agreed and the session is read, and again at each sign-in and sign-out. */

import { useAuthStore } from '../auth/authStore';
import { flushPendingLocalAuthCleanup } from '../auth/signOut';
import { syncEmitter } from '../core/events';
import { logDebug, logError } from '../core/log';
import { sqliteService, type UserInfoRow, userDAO } from '../storage';

export async function startUp(): Promise<void> {
  try {
    await sqliteService.init();
    syncEmitter.emit('dbInitialized');
    await flushPendingLocalAuthCleanup();
    const cached = await userDAO.getCurrentUser();
    if (cached) takeCachedProfile(cached);
  } catch (error) {
    logError('[App] Init failed:', error);
  }
}

/** The stored profile may be newer than the one in the session: pushes write only the former. */
function takeCachedProfile(row: UserInfoRow): void {
  const { isAuthenticated, user, updateUser } = useAuthStore.getState();
  const isSameUser =
    user &&
    (String(user.id) === String(row.id) || (row.username && row.username === user.username));
  if (!isAuthenticated || !isSameUser) return;
  const { id, name, nickname, avatar, phone, email } = row;
  updateUser({ id, name: name ?? '', nickname, avatar, phone, email });
  logDebug('[App] User profile updated from SQLite:', id);
}

/** What the user changes about a friend: first on the server, then in what this device keeps. */

import { ownUserId } from '../auth/ownUser';
import { syncEmitter } from '../core/events';
import { logWarn } from '../core/log';
import { getGlobalTCPManager } from '../im/connection/coordinator';
import { friendApi } from '../im/people/friendApi';
import { type Friend, useFriendStore } from '../im/people/friendStore';
import { friendDAO, sessionDAO } from '../storage';

/** An empty remark takes the old one back. */
export async function saveRemark(userId: string, remark: string): Promise<void> {
  await friendApi.editFriendRemark(userId, remark);
  change(userId, { remark });
  await keep(friendDAO.updateRemark(ownUserId(), userId, remark));
}

export async function saveStar(userId: string, hasStar: boolean): Promise<void> {
  const starMark = hasStar ? 1 : 0;
  await friendApi.editFriendStarTag(userId, starMark);
  change(userId, { starMark });
  await keep(friendDAO.updateStar(ownUserId(), userId, starMark));
}

export async function saveBlocked(userId: string, isBlocked: boolean): Promise<void> {
  const manager = getGlobalTCPManager();
  await (isBlocked ? manager.sendToBlackList([userId]) : manager.sendRemoveBlackList([userId]));
  change(userId, { status: isBlocked ? 'blocked' : 'normal' });
  await keep(friendDAO.updateBlacklist(ownUserId(), userId, isBlocked ? 1 : 0));
}

/**
 * Resolves when the server has parted them. The conversation goes with the friend; its messages stay,
 * should they be friends again.
 */
export async function unfriend(userId: string): Promise<void> {
  await getGlobalTCPManager().sendFriendDelete(userId);
  useFriendStore.getState().removeFriend(userId);
  void keep(forget(userId));
}

async function forget(userId: string): Promise<void> {
  const ownId = ownUserId();
  const session = await sessionDAO.getSessionByFriendId(ownId, userId);
  if (session) await sessionDAO.hardDeleteSession(session.id);
  await friendDAO.deleteByUserId(ownId, userId);
  syncEmitter.emit('sessionsChanged');
}

const change = (userId: string, patch: Partial<Friend>) =>
  useFriendStore.getState().updateFriend(userId, patch);

/** The server knows already, and the next refresh of the list brings it here too. */
const keep = (write: Promise<void>) =>
  write.catch(error => logWarn('[contacts] Update of the local friend failed:', error));

/** Friend requests and their answers, and profiles that changed. */

import { rememberUser } from '../../auth/authStore';
import { isOwnId, ownUserId } from '../../auth/ownUser';
import { refreshUserProfile } from '../../auth/profile';
import { oneAtATime } from '../../core/async/oneAtATime';
import { syncEmitter } from '../../core/events';
import { extractPureUserId } from '../../core/ids';
import { logWarn } from '../../core/log';
import { queryClient } from '../../core/query/queryClient';
import { asText, type Fields } from '../../core/read';
import { showAlert } from '../../platform/dialogs/alert';
import { friendDAO, sessionDAO } from '../../storage';
import type { TCPConnectionManager } from '../connection/connection';
import { getFriendApplyRestrictionMessage } from '../connection/errors';
import { TypeuEnum } from '../connection/protocol';
import type { ConnectionEvents } from '../connection/types';
import { useGroupStore } from '../groups/groupStore';
import { CUSTOMERS, friendApi, PROFILES, profileQuery } from '../people/friendApi';
import { useFriendStore } from '../people/friendStore';
import { refreshFriendApplyCount, refreshFriends } from '../people/friendSync';

export function handleFriendPush(
  { typeu, data }: ConnectionEvents['friendEvent'][0],
  manager: Pick<TCPConnectionManager, 'syncSessions' | 'refuseCommand'>,
): void {
  const refusal = typeu === TypeuEnum.FRIEND_APPLY && getFriendApplyRestrictionMessage(data);
  // Whoever waits for the request says it.
  if (refusal && !manager.refuseCommand(typeu, refusal)) showAlert('提示', refusal);

  refreshFriendApplyCount().catch(error => logWarn('[TCP] Friend request count failed:', error));
  useFriendStore.getState().setNeedsRefresh(true);
  if (typeu !== TypeuEnum.FRIEND_APPLY) {
    void refreshFriends();
    void queryClient.invalidateQueries({ queryKey: PROFILES });
    void queryClient.invalidateQueries({ queryKey: CUSTOMERS });
  }
  manager.syncSessions('0', true);
}

/** After an absence there are hundreds at once, and what the person opens would wait behind them. */
const inTurn = oneAtATime();

export async function handleProfilePush(data: Fields): Promise<void> {
  const userId = extractPureUserId(asText(data.userId));
  if (!userId || isOwnId(userId)) {
    await refreshUserProfile().catch(error => logWarn('[TCP] Profile refresh failed:', error));
    return;
  }
  void queryClient.invalidateQueries({ queryKey: profileQuery(userId).queryKey });
  const isSameUser = rememberUser();
  await inTurn(async () => {
    if (isSameUser()) await refreshProfileOf(userId);
  }).catch(error => logWarn('[TCP] Friend profile refresh failed:', error));
}

export async function refreshProfileOf(userId: string): Promise<void> {
  const ownId = ownUserId();
  const profile = await friendApi.getFriendBasicProfile(userId);
  if (!profile || ownUserId() !== ownId) return;
  const { nickname, avatar } = profile;

  useFriendStore.getState().updateFriend(userId, { nickname, avatar });
  useGroupStore.getState().updateMemberProfile(userId, {
    userNickname: nickname,
    userAvatar: avatar,
  });
  await storeProfile({ ownId, userId, nickname, avatar });
}

/** Whoever is no friend becomes none by this; only a conversation with them shows the change. */
async function storeProfile(person: {
  ownId: string;
  userId: string;
  nickname: string;
  avatar: string;
}): Promise<void> {
  const { ownId, userId, nickname, avatar } = person;
  const row = await friendDAO.getFriendByFriendId(ownId, userId);
  if (row) {
    await friendDAO.insertOrUpdateAndRefreshSession({
      ...row,
      nickname: nickname || row.nickname,
      avatar: avatar || row.avatar,
    });
    return;
  }
  const session = await sessionDAO.getSessionByFriendId(ownId, userId);
  if (!session) return;
  await sessionDAO.updateSessionIdentity(
    session.id,
    nickname || session.nickname,
    avatar || session.avatar,
  );
  syncEmitter.emit('sessionsChanged');
}

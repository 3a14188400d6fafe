import { ownUserId } from '../../auth/ownUser';
import { logWarn } from '../../core/log';
import { useFriendStore } from '../../im/people/friendStore';
import { friendDAO } from '../../storage';
import type { MeetPeer } from './meetApi';

/** The server has made the two friends. The device learns it at once, so that the chat can open. */
export async function recordFriend({ userId, nickname, avatar }: MeetPeer): Promise<void> {
  const name = nickname ?? userId;
  useFriendStore
    .getState()
    .addFriend({ id: userId, userId, name, nickname, avatar, status: 'normal', starMark: 0 });
  try {
    const ownId = ownUserId();
    // Chance may bring a friend, who keeps their remark, star and block.
    const known = await friendDAO.getFriendByFriendId(ownId, userId);
    await friendDAO.insertOrUpdateAndRefreshSession({
      ...(known ?? { user_id: ownId, friend_id: userId, status: 1 }),
      name,
      nickname: nickname ?? null,
      avatar: avatar ?? null,
    });
  } catch (error) {
    logWarn('[meet] The new friend comes with the next refresh:', error);
  }
}

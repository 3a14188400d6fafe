import { extractPureUserId } from '../../core/ids';
import type { Group } from '../../im/groups/groupStore';
import { getBotDisplayName } from '../../im/people/bots';
import type { Friend } from '../../im/people/friendStore';
import type { SessionRow } from '../../storage';

/** The name and picture of a conversation: its own, else what is known of the friend or group. */
export function resolveSessionDisplay(
  session: Pick<SessionRow, 'type' | 'friend_id' | 'group_id' | 'remark' | 'nickname' | 'avatar'>,
  known: { friends: readonly Friend[]; groups: readonly Group[] },
): { displayName: string; avatar: string; roleId?: number } {
  const { remark, nickname, avatar } = session;
  const friendId = extractPureUserId(session.friend_id);
  const bot = session.type === 0 && getBotDisplayName(friendId);
  if (bot) return { displayName: bot, avatar: avatar || '' };

  if (session.type === 1) {
    const group = known.groups.find(({ id }) => id === session.group_id);
    return {
      displayName: remark || nickname || group?.groupName || '',
      avatar: avatar || group?.avatar || '',
    };
  }

  const friend = known.friends.find(({ userId }) => userId === friendId);
  // Without a known name the id stands in its place.
  const ownName = remark || (nickname !== session.friend_id && nickname);
  return {
    displayName: ownName || friend?.remark || friend?.nickname || friend?.name || friendId,
    avatar: avatar || friend?.avatar || '',
    roleId: friend?.roleId,
  };
}

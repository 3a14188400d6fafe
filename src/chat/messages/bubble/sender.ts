import { useQueries } from '@tanstack/react-query';
import { queryClient } from '../../../core/query/queryClient';
import { useGroupStore } from '../../../im/groups/groupStore';
import { isWebhookRobot } from '../../../im/people/bots';
import { profileQuery } from '../../../im/people/friendApi';
import { useFriendStore } from '../../../im/people/friendStore';
import type { DisplayMessage } from '../../displayMessage';

interface Sender {
  name: string;
  avatar?: string;
}

/** Who wrote somebody else's message. Draws again only when this person's own record changes. */
export function useSender(message: DisplayMessage, groupId: string | undefined): Sender {
  const { isMe, senderId, senderName, senderAvatar } = message;
  // Null for somebody who has left the group, or when the user has; undefined while members load.
  const member = useGroupStore(({ groups, groupMembers }) => {
    if (groupId === undefined || isMe || isWebhookRobot(senderId)) return undefined;
    const members = groupMembers[groupId];
    if (members) return members.find(({ userId }) => userId === senderId) ?? null;
    return groups.some(({ id }) => id === groupId) ? undefined : null;
  });
  const friend = useFriendStore(({ friends }) =>
    member || isMe ? undefined : friends.find(({ userId }) => userId === senderId),
  );
  const [profile] = useQueries(
    { queries: (member === null && !friend ? [senderId] : []).map(profileQuery) },
    queryClient,
  );
  if (member) {
    return {
      name: member.userNickname || member.remarkName || '',
      avatar: member.userAvatar || senderAvatar,
    };
  }
  const person = friend ?? profile?.data;
  const remark = groupId === undefined ? friend?.remark : undefined;
  return {
    name: senderName || remark || person?.nickname || '',
    avatar: senderAvatar || person?.avatar,
  };
}

import { asText } from '../../core/read';
import { useGroupStore } from '../../im/groups/groupStore';
import { isWebhookRobot } from '../../im/people/bots';
import { useFriendStore } from '../../im/people/friendStore';
import type { DisplayMessage } from '../displayMessage';

interface Sender {
  name: string;
  avatar?: string;
}

/** Who wrote somebody else's message. Draws again only when this person's own record changes. */
export function useSender(message: DisplayMessage, groupId: string | undefined): Sender {
  const { isMe, senderId, senderName, senderAvatar } = message;
  const member = useGroupStore(({ groupMembers }) =>
    groupId === undefined || isMe
      ? undefined
      : groupMembers[groupId]?.find(({ userId }) => userId === senderId),
  );
  const friend = useFriendStore(({ friends }) =>
    groupId !== undefined || isMe ? undefined : friends.find(({ userId }) => userId === senderId),
  );
  if (isWebhookRobot(senderId))
    return {
      name: asText(message.extra?.senderName) ?? '',
      avatar: asText(message.extra?.senderAvatar),
    };
  if (member) {
    return {
      name: member.userNickname || member.remarkName || '',
      avatar: member.userAvatar || senderAvatar,
    };
  }
  return {
    name: senderName || friend?.remark || friend?.nickname || '',
    avatar: senderAvatar || friend?.avatar,
  };
}

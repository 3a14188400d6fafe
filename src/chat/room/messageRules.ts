/** What can be done with which message, and what is taken from it. The menu itself is in actions.ts. */

import type { UserProfile } from '../../auth/authStore';
import { parseProduct } from '../../core/messages/cards';
import { RECALL_WINDOW, withEmojiCharacters } from '../../core/messages/content';
import { queryClient } from '../../core/query/queryClient';
import type { GroupMember } from '../../im/groups/groupStore';
import { acceptedAt } from '../../im/handlers/receipts';
import { MAX_SELECTED } from '../../im/messages/messageStore';
import { type FriendBasicProfile, profileQuery } from '../../im/people/friendApi';
import { findFriend } from '../../im/people/friendStore';
import type { DisplayMessage } from '../displayMessage';

/** A message that is just being sent will have arrived by the time the recall does. */
export const canRecall = ({ id, isMe, status, timestamp }: DisplayMessage, now: number): boolean =>
  isMe &&
  status !== 'failed' &&
  timestamp > 0 &&
  now - (acceptedAt(id) ?? timestamp) <= RECALL_WINDOW;

/** Null when the message has no text to take along. */
export function copiedText({ type, content, extra }: DisplayMessage): string | null {
  if (type === 'location') return extra?.address || content;
  if (type !== 'text' && type !== 'markdown') return null;
  return withEmojiCharacters(parseProduct(content)?.name ?? content) || null;
}

/** As a quote or a record names the sender: as everybody knows them, never by the user's own remark. */
export function quotedName(
  { isMe, senderId, senderName }: DisplayMessage,
  known: { user: UserProfile | null; members: readonly GroupMember[] },
  unknown = '用户',
): string {
  const { user, members } = known;
  if (isMe) return user?.nickname || user?.name || '我';
  const member = members.find(({ userId }) => userId === senderId);
  const name = member?.userNickname || member?.remarkName || senderName;
  return name || formerMember(senderId)?.nickname || unknown;
}

/** Whoever has left the group, as the bubble of the message has found them. */
export const formerMember = (userId: string) =>
  findFriend(userId) ??
  queryClient.getQueryData<FriendBasicProfile | null>(profileQuery(userId).queryKey);

/** A grey notice is nobody's words. */
export const isSelectable = ({ type }: DisplayMessage) => type !== 'action';

/** The messages that "选择以下" adds: from the one selected last to the newest. */
export function selectableBelow(
  messages: readonly DisplayMessage[],
  selectedIds: readonly string[],
): string[] {
  if (selectedIds.length >= MAX_SELECTED) return [];
  const last = selectedIds.at(-1);
  const start = messages.findIndex(({ id }) => id === last);
  if (start < 0) return [];
  return messages
    .slice(start)
    .filter(isSelectable)
    .map(({ id }) => id)
    .filter(id => !selectedIds.includes(id));
}

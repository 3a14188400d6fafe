import { extractPureUserId, generateCombineId, peerIn } from '../../core/ids';
import { type MessageRow, sessionDAO } from '../../storage';

/** With whom a conversation is: a person, by user id, or a group. */
export interface Peer {
  id: string;
  isGroup: boolean;
}

/** How the database knows the messages of a conversation. */
export const messagesWith = (
  { id, isGroup }: Peer,
  ownId: string,
): { groupId: string } | { combineId: string } =>
  isGroup ? { groupId: id } : { combineId: generateCombineId(ownId, id) };

/** The conversation that a message is in. */
export function peerOf(row: MessageRow, ownId: string): Peer {
  if (row.group_id) return { id: row.group_id, isGroup: true };
  const senderId = extractPureUserId(row.msg_from);
  if (senderId !== ownId) return { id: senderId, isGroup: false };
  // Not every server names the receiver beside the key of the chat.
  const receiverId = extractPureUserId(row.msg_to) || peerIn(row.combine_id ?? '', ownId);
  return { id: receiverId, isGroup: false };
}

/** How the database knows the conversation itself. */
export const sessionWith = ({ id, isGroup }: Peer, ownId: string) => ({
  userId: ownId,
  ...(isGroup ? { groupId: id } : { friendId: id }),
});

/** The conversation as it is stored; null while it isn't shown. */
export const findSession = ({ id, isGroup }: Peer, ownId: string) =>
  isGroup ? sessionDAO.getSessionByGroupId(ownId, id) : sessionDAO.getSessionByFriendId(ownId, id);

/** Some openers still know people by the id of one of their devices. */
export const withoutDevice = ({ id, isGroup }: Peer): Peer => ({
  id: isGroup ? id : extractPureUserId(id),
  isGroup,
});

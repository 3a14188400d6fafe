/** How messages become the items of a merged record, and items messages again. */
import type { UserProfile } from '../../auth/authStore';
import { type MergeForwardItem, readKeptText } from '../../core/messages/cards';
import { parseFileContent } from '../../core/messages/content';
import { readMessageExtra } from '../../core/messages/extra';
import { type MessageKind, MsgTypeCode, mapMsgTypeToType } from '../../core/messages/kinds';
import { retellMessage, summarizeMessage } from '../../core/messages/summary';
import { isHttpUrl } from '../../core/webAddress';
import type { GroupMember } from '../../im/groups/groupStore';
import type { DisplayMessage } from '../displayMessage';
import { formerMember, quotedName } from '../room/messageRules';

/** These have a place of their own in a record; any other kind is its text. */
const MEDIA: readonly MessageKind[] = ['image', 'voice', 'video', 'location', 'file'];

interface Known {
  user: UserProfile | null;
  members: readonly GroupMember[];
}

export function mergeItemOf(message: DisplayMessage, known: Known): MergeForwardItem {
  const { senderId, type, content, extra } = message;
  const isMedia = MEDIA.includes(type);
  // Readers know a card or another record by its content.
  const isReadable = type === 'text' || readKeptText(content).type === type;
  return {
    senderName: quotedName(message, known, senderId),
    senderId,
    senderAvatar: avatarOf(message, known) || '',
    msgType: MsgTypeCode[isMedia ? type : 'text'],
    content: isReadable ? content : retellMessage(message),
    sendTime: message.timestamp,
    msgContent: isMedia ? content : null,
    ext: isMedia && extra ? JSON.stringify(extra) : null,
  };
}

/** Media that come without a web address are drawn as their one line. */
export function messageOfItem(
  item: MergeForwardItem,
  as: { id: string; isMe: boolean },
): DisplayMessage {
  const message = {
    ...as,
    senderId: item.senderId,
    timestamp: item.sendTime,
    status: 'sent',
  } as const;
  const type = mapMsgTypeToType(item.msgType);
  if (!MEDIA.includes(type)) return { ...message, ...readKeptText(item.content) };
  const content = item.msgContent ?? '';
  const extra = readMessageExtra(item.ext);
  const { url, duration } = parseFileContent(content, extra);
  if (type === 'location' ? content === '' : !isHttpUrl(url)) {
    return { ...message, type: 'text', content: summarizeMessage({ type, content }) };
  }
  return type === 'voice'
    ? { ...message, type, content: url, extra: { duration } }
    : { ...message, type, content, extra, timestamp: Math.max(item.sendTime, dayOfUpload(url)) };
}

/** What had expired was uploaded anew for the record. Its address tells when. */
const dayOfUpload = (url: string) =>
  Date.parse(/\/chat\/(\d{4}-\d\d-\d\d)\//.exec(url)?.[1] ?? '') || 0;

function avatarOf({ isMe, senderId, senderAvatar }: DisplayMessage, { user, members }: Known) {
  if (isMe) return user?.avatar;
  const member = members.find(({ userId }) => userId === senderId);
  return member?.userAvatar || senderAvatar || formerMember(senderId)?.avatar;
}

/** Found rows as people know them: by names and by what the conversation list would say. */
import { ownUserId } from '../auth/ownUser';
import { extractPureUserId } from '../core/ids';
import {
  type FileContent,
  type MessageBody,
  parseFileContent,
  readStoredMessage,
  UNKNOWN_FILE_NAME,
  withEmojiCharacters,
  withSafeAddresses,
} from '../core/messages/content';
import { type MessageKind, MsgTypeCode } from '../core/messages/kinds';
import { formatSessionPreview } from '../core/messages/preview';
import { asText } from '../core/read';
import { onDeviceClock, timeOfStored } from '../core/time/beijingTime';
import { findGroup, useGroupStore } from '../im/groups/groupStore';
import type { GroupMember } from '../im/groups/groups';
import { withCurrentPath } from '../im/messages/outgoingMessage';
import { peerOf, sessionWith } from '../im/messages/peer';
import { getBotDisplayName, isWebhookRobot } from '../im/people/bots';
import { findFriend, friendFromRow } from '../im/people/friendStore';
import { nameOf, personOfFriend } from '../people/person';
import {
  type FriendRow,
  type GroupRow,
  MessageLocalStatus,
  type MessageRow,
  sessionDAO,
} from '../storage';
import type { SearchScope } from './categories';

/** A contact or a group. */
export interface NameHit {
  kind: 'contact' | 'group';
  id: string;
  name: string;
  detail: string;
  avatar: string | null;
}

export interface MessageHit {
  kind: 'message' | 'file';
  /** The fingerprint. */
  id: string;
  type: MessageKind;
  conversation: { sessionId: string; name: string; isGroup: boolean };
  senderName: string;
  /** Of somebody whose name the device doesn't have. */
  unnamedSenderId?: string;
  sentAt: number;
  /** "MM-DD HH:mm" */
  time: string;
  text: string;
  /** Of a picture, a video or a file. */
  file?: FileContent;
}

export const contactHit = (row: FriendRow): NameHit => ({
  kind: 'contact',
  id: row.friend_id,
  name: personOfFriend(friendFromRow(row)).name,
  detail: row.signature ?? '',
  avatar: row.avatar,
});

export const groupHit = (row: GroupRow): NameHit => ({
  kind: 'group',
  id: row.id,
  name: row.group_name ?? '',
  detail: `${row.member_count ?? 0}名成员`,
  avatar: row.avatar,
});

/** What a `CachedImage` shows of it. */
export function pictureOf({ type, file }: MessageHit) {
  if (type === 'image') return file && { uri: file.url, thumbnailUri: file.thumbnailUrl };
  return file?.thumbnailUrl ? { uri: file.thumbnailUrl } : undefined;
}

export const messageHits = (rows: MessageRow[], kind: MessageHit['kind'], scope?: SearchScope) =>
  Promise.all(rows.map(row => messageHit(row, kind, scope)));

async function messageHit(
  row: MessageRow,
  kind: MessageHit['kind'],
  scope: SearchScope | undefined,
): Promise<MessageHit> {
  const senderId = extractPureUserId(row.msg_from);
  const isMine = senderId === ownUserId();
  const { id: sessionId, isGroup } = peerOf(row, ownUserId());
  const name =
    (isGroup ? findGroup(sessionId)?.groupName : personName(sessionId)) ||
    scope?.sessionName ||
    (await storedName(sessionId, isGroup));
  const body = withCurrentPath(readStoredMessage(row));
  const file = fileOf(body, isMine && row.local_status !== MessageLocalStatus.COMPLETED);
  const sender = isGroup ? memberName(sessionId, senderId, body) : name;
  return {
    kind,
    id: row.finger_print,
    type: body.type,
    conversation: { sessionId, name, isGroup },
    senderName: isMine ? '我' : sender || (isGroup ? '群成员' : '未知用户'),
    unnamedSenderId: isMine || sender ? undefined : senderId,
    sentAt: timeOfStored(row.send_time),
    time: onDeviceClock(row.send_time).slice(5, 16),
    text: withEmojiCharacters(previewOf(body, file, isMine)),
    file,
  };
}

function previewOf(body: MessageBody, file: FileContent | undefined, isMine: boolean): string {
  const extra = { duration: file?.duration, ...body.extra, fileName: file?.name };
  return formatSessionPreview({
    content: body.content,
    msgType: MsgTypeCode[body.type],
    extra,
    isMine,
  });
}

function fileOf({ type, content, extra }: MessageBody, isUnsent: boolean): FileContent | undefined {
  if (type !== 'image' && type !== 'video' && type !== 'file') return undefined;
  const file = parseFileContent(content, extra);
  const { url, name } = file;
  const lastPiece = url.split('?')[0]?.split('/').at(-1) ?? '';
  const isNamedByAddress = name === UNKNOWN_FILE_NAME && url === content && lastPiece.includes('.');
  return { ...withSafeAddresses(file, { isUnsent }), name: isNamedByAddress ? lastPiece : name };
}

function personName(id: string): string | undefined {
  const friend = findFriend(id);
  return getBotDisplayName(id) ?? (friend && nameOf(friend));
}

function memberName(groupId: string, id: string, { extra }: MessageBody): string | undefined {
  if (isWebhookRobot(id)) return asText(extra?.senderName) ?? '机器人';
  return personName(id) || nameAmong(useGroupStore.getState().groupMembers[groupId], id);
}

export function nameAmong(members: readonly GroupMember[] | undefined, id: string) {
  const member = members?.find(({ userId }) => userId === id);
  return member?.userNickname || member?.remarkName;
}

/** For somebody who is no friend, or a group that was left. A row without a name holds the id. */
async function storedName(id: string, isGroup: boolean): Promise<string> {
  const session = await sessionDAO.getShownOrHidden(sessionWith({ id, isGroup }, ownUserId()));
  return session?.remark || (session?.nickname !== id && session?.nickname) || '';
}

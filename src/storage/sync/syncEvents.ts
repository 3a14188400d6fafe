/** What the events of a sync page say, checked. Nothing behind this file sees the server's own form. */

import { extractPureUserId, generateCombineId } from '../../core/ids';
import { sanitizeServerSessionPreview } from '../../core/messages/preview';
import { asFields, asNumber, asText, type Fields, isFields, saysYes } from '../../core/read';
import { beijingNow, beijingTime, HOWEVER_OLD, readInstant } from '../../core/time/beijingTime';
import type { SessionRow } from '../database/schema';
import { MessageLocalStatus } from '../messages/messageRows';
import type { NewMessage } from '../messages/storeMessages';
import { parseSyncJson, type SyncEvent } from './syncEnvelope';

/** Which conversation of which user: with a friend, or of a group. */
export type ConversationOfUser = Pick<SessionRow, 'user_id' | 'friend_id' | 'group_id'>;

type NotAlwaysSent = 'sorts' | 'pending' | 'tip' | 'draft' | 'extra' | 'marked_unread';

/** What is left out keeps its stored value. */
export type SyncedSession = Omit<SessionRow, NotAlwaysSent> &
  Partial<Pick<SessionRow, NotAlwaysSent>>;

type RecordType = 'MESSAGE' | 'SESSION';

/** A piece of the JSON text of a long record. */
export interface SnapshotChunk {
  entityType: RecordType;
  entityKey: string;
  chunkIndex: number;
  chunkCount: number;
  data: string;
}

export type SyncChange =
  /** All synchronised messages are void. */
  | { kind: 'reset' }
  | { kind: 'chunk'; chunk: SnapshotChunk }
  | { kind: 'message'; message: NewMessage }
  | { kind: 'recall'; fingerprint: string }
  | { kind: 'session'; of: SyncedSession }
  | { kind: 'read'; of: ConversationOfUser; readMsgSeq: string; unread: number }
  | { kind: 'preference'; of: ConversationOfUser; version: string; top: number; mute: number }
  /** Of either user, whichever of them signs in on this device. */
  | { kind: 'hideChat'; users: readonly [string, string] }
  | { kind: 'hideGroup'; groupId: string };

/** Throws for an event that this version does not know or can't read. */
export function readSyncEvent({ eventType, entityKey, payload }: SyncEvent): SyncChange {
  const fields = asFields(
    typeof payload === 'string' && payload !== '' ? parseSyncJson(payload) : payload,
  );
  switch (eventType) {
    case 'FULL_RESET':
      return { kind: 'reset' };
    case 'SNAPSHOT_CHUNK':
      return { kind: 'chunk', chunk: readChunk(fields) };
    case 'MESSAGE_UPSERT':
      return readRecord('MESSAGE', entityKey, fields);
    case 'SESSION_UPSERT':
      return readRecord('SESSION', entityKey, fields);
    case 'MESSAGE_RECALL':
      return { kind: 'recall', fingerprint: readFingerprint(fields, entityKey) };
    case 'SESSION_READ':
      return {
        kind: 'read',
        of: readConversation(fields),
        readMsgSeq: readReadMsgSeq(fields),
        unread: readUnread(fields),
      };
    case 'SESSION_PREF':
      return {
        kind: 'preference',
        of: readConversation(fields),
        version: readPrefVersion(fields),
        top: readFlag(fields.top),
        mute: readFlag(fields.mute),
      };
    case 'SESSION_DELETE':
      return readDeletion(entityKey);
    default:
      throw new Error(`Unsupported sync event: ${eventType}`);
  }
}

/** A whole record, from one event or put together from its pieces. */
export const readRecord = (type: RecordType, key: string, record: unknown): SyncChange =>
  type === 'MESSAGE'
    ? { kind: 'message', message: readMessage(asFields(record), key) }
    : { kind: 'session', of: readSession(asFields(record)) };

/** `key` names the message when it carries no fingerprint; without either, its number does. */
export function readMessage(message: Fields, key = ''): NewMessage {
  const from = asText(message.msgFrom ?? message.msg_from) ?? '';
  const to = asText(message.msgTo ?? message.msg_to) ?? '';
  const groupId = readGroupId(message);
  const combineId =
    asText(message.combineId ?? message.combine_id) ??
    generateCombineId(extractPureUserId(from), extractPureUserId(to));
  return {
    msg_from: from,
    msg_to: to,
    group_id: groupId,
    cmd_id: asText(message.cmdId ?? message.cmd_id) ?? null,
    msg_seq: asText(message.msgSeq ?? message.msg_seq) ?? '0',
    msg_content: asText(message.msgContent ?? message.msg_content) ?? null,
    send_time: readSendTime(asText(message.sendTime ?? message.send_time)),
    msg_type: asNumber(message.msgType ?? message.msg_type) ?? 0,
    finger_print: readFingerprint(message, key),
    ext: isFields(message.ext) ? JSON.stringify(message.ext) : (asText(message.ext) ?? null),
    // Without a key nobody would find the message again.
    combine_id: groupId ? null : combineId,
    server_id: asText(message.id) ?? null,
    local_status: MessageLocalStatus.COMPLETED,
    is_recall: readFlag(message.isRecall ?? message.is_recall),
  };
}

export function readSession(session: Fields): SyncedSession {
  const id = asText(session.id);
  if (!id) throw new Error('Invalid sync event: conversation without id');
  const conversation = readConversation(session);
  const msgType = asNumber(session.msgType ?? session.msg_type) ?? 0;
  return {
    ...conversation,
    id,
    type: asNumber(session.type) ?? (conversation.group_id ? 1 : 0),
    content: sanitizeServerSessionPreview(asText(session.content) ?? '', msgType),
    msg_type: msgType,
    msg_seq: asText(session.msgSeq ?? session.msg_seq) ?? '0',
    updated_at: readUpdatedAt(session) ?? new Date().toISOString(),
    unread_num: readUnread(session),
    read_msg_seq: readReadMsgSeq(session),
    is_top: readFlag(session.top),
    mute: readFlag(session.mute),
    pref_version: readPrefVersion(session),
    status: asNumber(session.status) ?? 1,
    remark: asText(session.remark) ?? null,
    nickname: asText(session.nickname) ?? '',
    avatar: asText(session.avatar) ?? '',
    sorts: asNumber(session.sorts),
    pending: asNumber(session.pending),
    tip: asNumber(session.tip),
  };
}

export function readConversation(fields: Fields): ConversationOfUser {
  const groupId = readGroupId(fields);
  // Some name a person by one of their devices: that is no conversation of its own.
  const friendId = extractPureUserId(asText(fields.friendId ?? fields.friend_id));
  return {
    user_id: asText(fields.userId ?? fields.user_id) ?? '',
    friend_id: groupId ? null : friendId || null,
    group_id: groupId,
  };
}

/** 0 is no group's id. */
function readGroupId(fields: Fields): string | null {
  const id = asText(fields.groupId ?? fields.group_id) ?? '0';
  return id === '0' ? null : id;
}

/** As stored: true is 1. */
const readFlag = (value: unknown) => (saysYes(value) ? 1 : (asNumber(value) ?? 0));
const readUnread = (fields: Fields) => asNumber(fields.unreadNum ?? fields.unread_num) ?? 0;
const readReadMsgSeq = (fields: Fields) => asText(fields.readMsgSeq ?? fields.read_msg_seq) ?? '0';
const readPrefVersion = (fields: Fields) =>
  asText(fields.prefVersion ?? fields.pref_version) ?? '0';

function readFingerprint(message: Fields, key: string): string {
  const id = asText(message.id);
  const fingerprint =
    asText(message.fingerPrint ?? message.finger_print) || key || (id && `srv:${id}`);
  if (!fingerprint) throw new Error('Invalid sync event: message without fingerprint');
  return fingerprint;
}

/** "group:7", or "single:1-2" with the ids of both users. */
function readDeletion(entityKey: string): SyncChange {
  if (entityKey.startsWith('group:')) return { kind: 'hideGroup', groupId: entityKey.slice(6) };
  const [one = '', other = ''] = entityKey.replace(/^single:/, '').split('-');
  return { kind: 'hideChat', users: [one, other] };
}

function readChunk(fields: Fields): SnapshotChunk {
  const { entityType } = fields;
  const entityKey = asText(fields.entityKey);
  const chunkIndex = asNumber(fields.chunkIndex) ?? -1;
  const chunkCount = asNumber(fields.chunkCount) ?? 0;
  if (
    (entityType !== 'MESSAGE' && entityType !== 'SESSION') ||
    !entityKey ||
    !Number.isInteger(chunkIndex) ||
    !Number.isInteger(chunkCount) ||
    chunkIndex < 0 ||
    chunkIndex >= chunkCount
  ) {
    throw new Error('Invalid snapshot chunk');
  }
  return { entityType, entityKey, chunkIndex, chunkCount, data: asText(fields.data) ?? '' };
}

/**
 * Beijing time, as messages are stored: they are ordered as texts, so old ones need the same form
 * too. A text that is no time stays as it is.
 */
function readSendTime(value: string | undefined): string {
  if (!value) return beijingNow();
  const instant = readInstant(value, HOWEVER_OLD);
  return instant === undefined ? value : beijingTime(instant);
}

/** ISO time in UTC, as conversations are stored. */
export function readUpdatedAt(session: Fields): string | undefined {
  const instant = readInstant(asText(session.updatedAt ?? session.updated_at) ?? '', HOWEVER_OLD);
  return instant === undefined ? undefined : new Date(instant).toISOString();
}

/** Reads what the server pushes and announces it to the app. */

import type { Emitter } from '../../core/async/emitter';
import { extractPureUserId } from '../../core/ids';
import { parseJson } from '../../core/json';
import { logError, logWarn } from '../../core/log';
import { readReceivedMessage } from '../../core/messages/content';
import { asFields, asNumber, asText, type Fields } from '../../core/read';
import { parseBeijingTime } from '../../core/time/beijingTime';
import { pageOrError, parseSyncEnvelope, type SyncPage } from '../../storage/sync/syncEnvelope';
import { type ProtocolPacket, TypeuEnum } from '../connection/protocol';
import type { CallSignalType, ChatMessage, ConnectionEvents } from '../connection/types';

interface Reader {
  events: Emitter<ConnectionEvents>;
  /** Without device suffix. */
  ownUserId: string;
  uuid(): string;
}

/** False when a listener failed or the push can't be read: then it must not be acknowledged. */
export function announcePush(packet: ProtocolPacket, reader: Reader): boolean {
  const isHeard = !CHANGES_CONVERSATIONS.has(packet.typeu) || reader.events.emit('syncHint');
  return announce(packet, reader) && isHeard;
}

/** With long ids as text, whatever they are called. Throws when the text is not JSON. */
export const parseDataContentPreservingLongIntegers = (text: string): unknown => parseJson(text);

const CHANGES_CONVERSATIONS = new Set<TypeuEnum | undefined>([
  TypeuEnum.GROUP_CHAT,
  TypeuEnum.SINGLE_CHAT,
  TypeuEnum.MESSAGE_RECALL,
  TypeuEnum.SESSION_READ_SYNC,
  TypeuEnum.SESSION_PREF_SYNC,
  TypeuEnum.SESSION_DELETE_SYNC,
]);

const CALL_SIGNALS: Partial<Record<TypeuEnum, CallSignalType>> = {
  [TypeuEnum.CALL_INVITE]: 'invite',
  [TypeuEnum.CALL_ACCEPT]: 'accept',
  [TypeuEnum.CALL_REJECT]: 'reject',
  [TypeuEnum.CALL_HANGUP]: 'hangup',
  [TypeuEnum.CALL_CANCEL]: 'cancel',
};

function announce(packet: ProtocolPacket, reader: Reader): boolean {
  const { typeu, fp, dataContent = '{}' } = packet;
  const { events } = reader;
  if (typeu === TypeuEnum.SYNC_DELTA_PAGE) {
    const page = readSyncPage(dataContent);
    if (!page) return false;
    return page instanceof Error
      ? events.emit('syncDeltaError', page, fp)
      : events.emit('syncDelta', page, fp);
  }

  const data = readData(dataContent);
  switch (typeu) {
    case TypeuEnum.GROUP_CHAT:
    case TypeuEnum.SINGLE_CHAT: {
      const message = readChatMessage(asFields(data), typeu, reader);
      if (message) return events.emit('message', message);
      logWarn('[TCPConnectionManager] Ignoring unreadable chat message:', fp);
      return true;
    }
    case TypeuEnum.FRIEND_APPLY:
    case TypeuEnum.FRIEND_HANDLE:
    case TypeuEnum.FRIEND_DELETE:
      return events.emit('friendEvent', { typeu, data });
    case TypeuEnum.CREATE_GROUP:
    case TypeuEnum.MODIFY_GROUP:
    case TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER:
    case TypeuEnum.DISSOLVE_GROUP:
    case TypeuEnum.QUIT_GROUP:
    case TypeuEnum.SET_ADMIN:
    case TypeuEnum.REMOVE_ADMIN:
    case TypeuEnum.INVITE_TO_GROUP:
    case TypeuEnum.JOIN_GROUP:
    case TypeuEnum.AGREE_JOIN_GROUP:
    case TypeuEnum.REJECT_JOIN_GROUP:
    case TypeuEnum.MESSAGE_RECALL:
    case TypeuEnum.CHANGE_OWNER:
    case TypeuEnum.MUTE_USER:
    case TypeuEnum.REMOVE_MUTE_USER:
      return events.emit('groupEvent', { typeu, data, raw: packet });
    case TypeuEnum.SESSION_MESSAGE_PAGE:
      return events.emit('messageSync', data);
    case TypeuEnum.SESSION_PAGE:
      return events.emit('sessionSync', data);
    case TypeuEnum.USER_PROFILE_CHANGED:
      return events.emit('profileEvent', asFields(data));
    case TypeuEnum.CS_SESSION_STATE:
      return events.emit('csSessionState', data);
    case TypeuEnum.SYNC_COMMAND_ACK: {
      const operationId = asText(asFields(data).operationId);
      return operationId === undefined || events.emit('syncCommandAck', operationId);
    }
    case TypeuEnum.SESSION_READ_SYNC:
    case TypeuEnum.SESSION_PREF_SYNC:
    case TypeuEnum.SESSION_DELETE_SYNC:
    case TypeuEnum.CALL_ACTIVITY:
      return true;
    default: {
      const type = typeu === undefined ? undefined : CALL_SIGNALS[typeu];
      return type
        ? events.emit('callSignal', { type, data: asFields(data) })
        : events.emit('message', data);
    }
  }
}

/** The server answers some requests with a plain sentence. */
function readData(text: string): unknown {
  try {
    return parseDataContentPreservingLongIntegers(text);
  } catch {
    return text;
  }
}

function readSyncPage(text: string): SyncPage | Error | null {
  try {
    return pageOrError(parseSyncEnvelope(text));
  } catch (error) {
    logError('[TCPConnectionManager] Failed to deserialize message:', error);
    return null;
  }
}

function readChatMessage(
  data: Fields,
  typeu: TypeuEnum,
  { ownUserId, uuid }: Reader,
): ChatMessage | null {
  const body = readReceivedMessage(data);
  if (!body) return null;
  const serverId = asText(data.id);
  const senderId = extractPureUserId(asText(data.msgFrom));
  const receiverId = extractPureUserId(asText(data.msgTo));
  const groupId = typeu === TypeuEnum.GROUP_CHAT ? asText(data.groupId) : undefined;
  return {
    ...body,
    // The same push may come twice, so its key must not change.
    id: asText(data.fingerPrint) ?? (serverId ? `srv:${serverId}` : uuid()),
    senderId,
    receiverId,
    conversationId: groupId ?? (senderId === ownUserId ? receiverId : senderId),
    timestamp: parseBeijingTime(asText(data.sendTime)),
    status: 'sent',
    isGroup: groupId !== undefined,
    serverId,
    msgSeq: asNumber(data.msgSeq) ? asText(data.msgSeq) : undefined,
  };
}

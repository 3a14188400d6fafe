/** What the IM connection hands to the rest of the app and takes from it. */
import type { MessageSyncMeta } from '../../core/events';
import type { MessageExtra, MessageKind } from '../../core/messages/kinds';
import type { SyncPage } from '../../storage/sync/syncEnvelope';
import type { ProtocolPacket, TypeuEnum } from './protocol';

export const MESSAGE_STATUSES = ['sending', 'sent', 'delivered', 'read', 'failed'] as const;

/** A message in memory. Ids of people carry no device suffix. */
export interface ChatMessage {
  /** The fingerprint, for a received message. */
  id: string;
  type: MessageKind;
  content: string;
  senderId: string;
  /** The peer, or the group. */
  receiverId: string;
  /** The peer's user id, or the group id. */
  conversationId: string;
  /** Epoch milliseconds. */
  timestamp: number;
  status: (typeof MESSAGE_STATUSES)[number];
  isGroup: boolean;
  extra?: MessageExtra;
  serverId?: string;
  /** The server's sequence, where it came with the message. */
  msgSeq?: string;
  /** Fingerprint of a message that is being sent. */
  fp?: string;
}

/** "connected" means that the socket is open; being logged in is a separate fact. */
export type ConnectionState =
  'disconnected' | 'connecting' | 'connected' | 'reconnecting' | 'error';

export type CallSignalType = 'invite' | 'accept' | 'reject' | 'hangup' | 'cancel';

export interface CallSignalEvent {
  type: CallSignalType;
  data: Record<string, unknown>;
}

/**
 * `data` is the parsed payload with long ids as text, or the payload's text when it is not JSON:
 * the server answers some requests with a sentence for the user.
 */
export interface ConnectionEvents {
  stateChange: [state: ConnectionState];
  /** Closed on purpose: nothing reconnects. */
  disconnected: [];
  loginAck: [answer: { code?: unknown }];
  error: [error: Error];
  kickedOut: [reason: string];
  reconnectFailed: [];
  /** Stored, to be sent after the next login. */
  messageQueued: [waiting: { fp: string; message: ChatMessage }];
  /** The server has a packet: a message, a command or a request. */
  transportAck: [fp: string];
  /** The server has accepted a one-to-one message. */
  messageAck: [accepted: { fp: string; msgSeq: string }];
  /** It has one to a group, which gets no sequence here. */
  groupMessageAck: [fp: string];
  /** Refused for good, or unanswered: then it goes out again after the next login. */
  messageFailed: [fp: string];
  /** Stored conversations changed on the server; comes before the event of the same packet. */
  syncHint: [];
  /** A `ChatMessage`, or the payload of a push without an event of its own. */
  message: [message: unknown];
  groupEvent: [event: { typeu: TypeuEnum; data: unknown; raw: ProtocolPacket }];
  friendEvent: [event: { typeu: TypeuEnum; data: unknown }];
  profileEvent: [data: Record<string, unknown>];
  callSignal: [signal: CallSignalEvent];
  sessionSync: [data: unknown];
  messageSync: [data: unknown];
  csSessionState: [data: unknown];
  syncDelta: [page: SyncPage, fp: string | undefined];
  syncDeltaError: [error: Error, fp: string | undefined];
  syncCommandAck: [operationId: string];
}

export type GroupId = string | number;
export type PageDirection = MessageSyncMeta['direction'];

export interface FriendApplyOptions {
  customerStatus?: number;
  tenantId?: string | number;
  customerHashId?: string;
}

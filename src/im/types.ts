/** What the IM connection hands to the rest of the app and takes from it. */
import type { MessageExtra, MessageKind } from '../core/messages/kinds';
import type { SnapshotContinuation, SyncPage } from '../storage/syncEnvelope';
import type { ProtocolPacket, TypeuEnum } from './protocol';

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
  status: 'sending' | 'sent' | 'delivered' | 'read' | 'failed';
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
  transportAck: [fp: string];
  /** The server has accepted a one-to-one message. */
  messageAck: [accepted: { fp: string; msgSeq: string }];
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
export type PageDirection = 'LATEST' | 'BEFORE' | 'AFTER';

export interface FriendApplyOptions {
  customerStatus?: number;
  tenantId?: string | number;
  customerHashId?: string;
}

/**
 * The app's one connection to the IM server:
 * `new TCPConnectionManager(options, deviceDependencies)`, from ./connection and ./device.
 */
export interface ConnectionManager {
  on<Name extends keyof ConnectionEvents>(
    name: Name,
    listener: (...args: ConnectionEvents[Name]) => void,
  ): () => void;
  off<Name extends keyof ConnectionEvents>(
    name: Name,
    listener: (...args: ConnectionEvents[Name]) => void,
  ): void;

  getState(): ConnectionState;
  isConnected(): boolean;
  /** On the current connection. */
  readonly isLoggedIn: boolean;
  connect(): Promise<void>;
  login(userId: string, token: string): Promise<void>;
  waitUntilLoggedIn(): Promise<void>;
  /** Closes the connection and stays disconnected. */
  disconnect(): void;
  /** Closes the connection and reconnects within a second. */
  forceReconnect(): void;
  /** Sign-out: forgets everything that waits to be sent. */
  purgePendingState(): void;

  /**
   * Resolves when the server has accepted the message. It is stored at once: whoever stores the row
   * of the message right after this call loses neither when the app dies.
   */
  sendMessage(message: ChatMessage): Promise<void>;
  /** A message that was deleted or is sent anew must not go out any more. */
  discardOutgoing(fingerprint: string): Promise<void>;

  /** Commands resolve when the server has them. */
  sendGroupCommand(typeu: TypeuEnum, payload: object): Promise<void>;
  createGroup(group: object): Promise<void>;
  modifyGroup(patch: { id: GroupId } & Record<string, unknown>): Promise<void>;
  removeGroupMember(groupId: GroupId, usernames: string[]): Promise<void>;
  dissolveGroup(groupId: GroupId): Promise<void>;
  quitGroup(groupId: GroupId): Promise<void>;
  setAdmin(groupId: GroupId, username: string): Promise<void>;
  removeAdmin(groupId: GroupId, username: string): Promise<void>;
  inviteToGroup(groupId: GroupId, users: string[], inviteRemark?: string): Promise<void>;
  joinGroup(groupId: GroupId, message?: string): Promise<void>;
  agreeJoinGroup(groupId: GroupId, applicant: string): Promise<void>;
  rejectJoinGroup(groupId: GroupId, applicant: string): Promise<void>;
  recallMessage(fp: string): Promise<void>;
  changeOwner(groupId: GroupId, to: string): Promise<void>;
  muteUser(groupId: GroupId, username: string, muteTime: number | string): Promise<void>;
  removeMuteUser(groupId: GroupId, username: string): Promise<void>;
  forwardMessage(fp: string, to: string): Promise<void>;
  sendFriendApply(
    username: string,
    message: string,
    hashId?: string,
    options?: FriendApplyOptions,
  ): Promise<void>;
  /** 1 accepts, 2 refuses. */
  sendFriendHandle(username: string, status: 1 | 2): Promise<void>;
  sendFriendDelete(username: string): Promise<void>;
  sendToBlackList(name: string[]): Promise<void>;
  sendRemoveBlackList(name: string[]): Promise<void>;

  sendCallInvite(peer: string, payload: object): Promise<void>;
  sendCallAccept(peer: string, payload: object): Promise<void>;
  sendCallActivity(payload: object): Promise<void>;
  /** These three resolve once they are stored; they go out even after a restart. */
  sendCallReject(peer: string, payload: object): Promise<void>;
  sendCallHangup(peer: string, payload: object): Promise<void>;
  sendCallCancel(peer: string, payload: object): Promise<void>;

  /** Asks for a page of conversations; skipped within 30 s of the last request unless forced. */
  syncSessions(msgSeq?: string | number, force?: boolean, pageNo?: number, pageSize?: number): void;
  /** `chatType` 1 is a group. */
  syncMessages(
    direction: PageDirection,
    cursorMsgSeq: string | null,
    limit: number,
    id: string,
    chatType: number,
  ): void;
  requestSyncDelta(
    afterSyncSeq: string,
    limit?: number,
    continuation?: SnapshotContinuation,
    fp?: string,
  ): void;
  /** Sends nothing while offline: the caller keeps the command and sends it again. */
  sendSyncOutbox(typeu: TypeuEnum, payload: object, operationId: string): void;
}

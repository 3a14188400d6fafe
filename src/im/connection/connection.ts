/** The app's one connection to the IM server, as everybody else sees it. */
import { Emitter } from '../../core/async/emitter';
import { extractPureUserId } from '../../core/ids';
import { logDebug, logWarn } from '../../core/log';
import type { SnapshotContinuation } from '../../storage/sync/syncEnvelope';
import { announcePush } from '../messages/incoming';
import type { Dependencies } from './dependencies';
import { Link, type LinkOptions } from './link';
import { buildMessageSyncPayload, noticePacket, receivedPacket } from './payloads';
import { CommandType, type ProtocolPacket, SERVER, ServerCommandType, TypeuEnum } from './protocol';
import { Requests } from './requests';
import { Sending, type SendingOptions } from './sending';
import type {
  ChatMessage,
  ConnectionEvents,
  ConnectionState,
  FriendApplyOptions,
  GroupId,
  PageDirection,
} from './types';

/** Times in milliseconds. */
export interface ConnectionOptions {
  host: string;
  port: number;
  tls?: boolean;
  /** Only a development server may go without a valid certificate. */
  tlsCheckValidity?: boolean;
  heartbeatInterval?: number;
  reconnectMaxAttempts?: number;
  /** The first wait for an acknowledgement. */
  ackTimeout?: number;
  maxRetries?: number;
}

export class TCPConnectionManager extends Emitter<ConnectionEvents> {
  private readonly link: Link;
  private readonly sending: Sending;
  private readonly requests: Requests;

  constructor(
    options: ConnectionOptions,
    private readonly dependencies: Dependencies,
  ) {
    super();
    const complete = withDefaults(options);
    this.link = new Link(complete, dependencies, this, {
      onPacket: packet => this.handlePacket(packet),
      onLoggedIn: () => {
        this.requests.flush();
        void this.sending.flush();
      },
      onLoggedOut: () => this.sending.pause(),
    });
    this.sending = new Sending(complete, dependencies, this, this.link);
    this.requests = new Requests(dependencies, this.link);
  }

  getState(): ConnectionState {
    return this.link.state;
  }

  isConnected(): boolean {
    return this.link.state === 'connected';
  }

  /** On the current connection. */
  get isLoggedIn(): boolean {
    return this.link.isLoggedIn;
  }

  get isReceiving(): boolean {
    return this.link.isReceiving;
  }

  connect(): Promise<void> {
    return this.link.connect();
  }

  login(userId: string, token: string): Promise<void> {
    return this.link.logIn(userId, token);
  }

  waitUntilLoggedIn(): Promise<void> {
    return this.link.waitUntilLoggedIn();
  }

  /** Closes the connection and stays disconnected. */
  disconnect(): void {
    this.link.disconnect();
  }

  /** Closes the connection and reconnects within a second. */
  forceReconnect(): void {
    this.link.forceReconnect();
  }

  /** Sign-out: forgets everything that waits to be sent. */
  purgePendingState(): void {
    this.sending.purge();
    this.requests.purge();
  }

  /**
   * Resolves when the server has accepted the message. It is stored at once: whoever stores the row
   * of the message right after this call loses neither when the app dies.
   */
  sendMessage(message: ChatMessage): Promise<void> {
    return this.sending.sendMessage(message);
  }

  /** Whether the message still waits for a connection: nobody else can know of it. */
  isUnwritten(fingerprint: string): boolean {
    return this.sending.isUnwritten(fingerprint);
  }

  /** A message that was deleted or is sent anew must not go out any more. */
  discardOutgoing(fingerprint: string): Promise<void> {
    return this.sending.discard(fingerprint);
  }

  /** This and the commands below resolve when the server has them. */
  sendGroupCommand(typeu: TypeuEnum, payload: object): Promise<void> {
    return this.sending.sendCommand(typeu, payload);
  }

  refuseCommand(typeu: TypeuEnum, reason: string): boolean {
    return this.sending.refuseCommand(typeu, reason);
  }

  createGroup(group: object): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.CREATE_GROUP, { group });
  }

  modifyGroup(patch: { id: GroupId } & Record<string, unknown>): Promise<void> {
    const group = { ...patch, id: String(patch.id) };
    return this.sendGroupCommand(TypeuEnum.MODIFY_GROUP, { group });
  }

  removeGroupMember(groupId: GroupId, usernames: string[]): Promise<void> {
    return this.toGroup(TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER, groupId, { usernames });
  }

  dissolveGroup(groupId: GroupId): Promise<void> {
    return this.toGroup(TypeuEnum.DISSOLVE_GROUP, groupId);
  }

  quitGroup(groupId: GroupId): Promise<void> {
    return this.toGroup(TypeuEnum.QUIT_GROUP, groupId);
  }

  setAdmin(groupId: GroupId, username: string): Promise<void> {
    return this.toGroup(TypeuEnum.SET_ADMIN, groupId, { username });
  }

  removeAdmin(groupId: GroupId, username: string): Promise<void> {
    return this.toGroup(TypeuEnum.REMOVE_ADMIN, groupId, { username });
  }

  inviteToGroup(groupId: GroupId, users: string[], inviteRemark?: string): Promise<void> {
    return this.toGroup(TypeuEnum.INVITE_TO_GROUP, groupId, { users, inviteRemark });
  }

  joinGroup(groupId: GroupId, message?: string): Promise<void> {
    return this.toGroup(TypeuEnum.JOIN_GROUP, groupId, { message: message || null });
  }

  agreeJoinGroup(groupId: GroupId, applicant: string): Promise<void> {
    return this.toGroup(TypeuEnum.AGREE_JOIN_GROUP, groupId, { applicant });
  }

  rejectJoinGroup(groupId: GroupId, applicant: string): Promise<void> {
    return this.toGroup(TypeuEnum.REJECT_JOIN_GROUP, groupId, { applicant });
  }

  changeOwner(groupId: GroupId, to: string): Promise<void> {
    return this.toGroup(TypeuEnum.CHANGE_OWNER, groupId, { to });
  }

  muteUser(groupId: GroupId, username: string, muteTime: number | string): Promise<void> {
    return this.toGroup(TypeuEnum.MUTE_USER, groupId, { usernames: [username], muteTime });
  }

  removeMuteUser(groupId: GroupId, username: string): Promise<void> {
    return this.toGroup(TypeuEnum.REMOVE_MUTE_USER, groupId, { usernames: [username] });
  }

  recallMessage(fp: string): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.MESSAGE_RECALL, { fp });
  }

  forwardMessage(fp: string, to: string): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.SHARE_MESSAGE, { fp, to });
  }

  sendFriendApply(
    username: string,
    message: string,
    hashId?: string,
    { customerStatus, tenantId, customerHashId }: FriendApplyOptions = {},
  ): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.FRIEND_APPLY, {
      username,
      message,
      groupId: null,
      ext: null,
      hashId,
      customerStatus,
      tenantId,
      customerHashId,
    });
  }

  /** 1 accepts, 2 refuses. */
  sendFriendHandle(username: string, status: 1 | 2): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.FRIEND_HANDLE, { username, status });
  }

  sendFriendDelete(username: string): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.FRIEND_DELETE, { username });
  }

  sendToBlackList(name: string[]): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.FRIEND_TO_BLACK_LIST, { name });
  }

  sendRemoveBlackList(name: string[]): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.FRIEND_REMOVE_BLACK_LIST, { name });
  }

  sendCallInvite(_peer: string, payload: object): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.CALL_INVITE, payload);
  }

  sendCallAccept(_peer: string, payload: object): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.CALL_ACCEPT, payload);
  }

  sendCallActivity(payload: object): Promise<void> {
    return this.sendGroupCommand(TypeuEnum.CALL_ACTIVITY, payload);
  }

  /** This and the next two resolve once they are stored; they go out even after a restart. */
  sendCallReject(_peer: string, payload: object): Promise<void> {
    return this.sending.endCall(TypeuEnum.CALL_REJECT, payload);
  }

  sendCallHangup(_peer: string, payload: object): Promise<void> {
    return this.sending.endCall(TypeuEnum.CALL_HANGUP, payload);
  }

  sendCallCancel(_peer: string, payload: object): Promise<void> {
    return this.sending.endCall(TypeuEnum.CALL_CANCEL, payload);
  }

  /** Asks for a page of conversations; skipped within 30 s of the last request unless forced. */
  syncSessions(msgSeq: string | number = '0', force = false, pageNo = 1, pageSize = 10): void {
    this.requests.askForSessions({ pageNo, pageSize, msgSeq: String(msgSeq) }, { force });
  }

  /** `chatType` 1 is a group. */
  syncMessages(
    direction: PageDirection,
    cursorMsgSeq: string | null,
    limit: number,
    id: string,
    chatType: number,
  ): void {
    const payload = buildMessageSyncPayload(direction, cursorMsgSeq, limit, id, chatType);
    this.requests.send(TypeuEnum.SESSION_MESSAGE_PAGE, payload);
  }

  requestSyncDelta(
    afterSyncSeq: string,
    limit = 200,
    continuation?: SnapshotContinuation,
    fp?: string,
  ): void {
    const payload = { afterSyncSeq, limit, ...continuation };
    this.requests.send(TypeuEnum.SYNC_DELTA_REQUEST, payload, { fp });
  }

  /** Sends nothing while offline: the caller keeps the command and sends it again. */
  sendSyncOutbox(typeu: TypeuEnum, payload: object, operationId: string): void {
    this.requests.send(typeu, { ...payload, operationId }, { keepWhileOffline: false });
  }

  /** This and the next are dropped while logged out. */
  sendReadReceipt(messageId: string, conversationId: string): void {
    this.requests.tell(noticePacket({ messageId, conversationId, read: true }));
  }

  requestSync(lastSyncTimestamp: number): void {
    this.requests.tell({ ...noticePacket({ lastSyncTimestamp, sync: true }), to: SERVER });
  }

  private toGroup(typeu: TypeuEnum, groupId: GroupId, payload = {}): Promise<void> {
    return this.sendGroupCommand(typeu, { groupId: String(groupId), ...payload });
  }

  private handlePacket(packet: ProtocolPacket): void {
    const { type, fp, from, typeu, dataContent = '' } = packet;
    logDebug('[TCPConnectionManager] Received:', { type, fp, from, typeu });
    switch (type) {
      case ServerCommandType.LOGIN_ACK:
        this.link.handleLoginAck(packet);
        break;
      case ServerCommandType.HEARTBEAT_ACK:
        this.link.handleHeartbeatAck();
        break;
      case ServerCommandType.ERROR:
        this.sending.handleError(packet);
        break;
      case ServerCommandType.KICKOUT:
        logWarn('[TCPConnectionManager] Kicked out by server:', dataContent);
        this.emit('kickedOut', dataContent);
        this.link.disconnect();
        break;
      case CommandType.RECEIVED:
        this.sending.handleReceived(packet);
        break;
      case CommandType.COMMON_DATA:
        this.handlePush(packet);
        break;
      default:
        logDebug(`[TCPConnectionManager] Unknown type: ${type}`);
    }
  }

  /** Acknowledged after the listeners: a push that one of them could not take comes again. */
  private handlePush(packet: ProtocolPacket): void {
    const { uuid } = this.dependencies;
    const ownUserId = extractPureUserId(this.link.login?.userId);
    const isHeard = announcePush(packet, { events: this, ownUserId, uuid });
    if (isHeard && packet.QoS && packet.fp) {
      this.link.tryWrite(receivedPacket(packet), 'Failed to send QoS ACK');
    }
  }
}

function withDefaults({
  tls = false,
  tlsCheckValidity = true,
  heartbeatInterval = 15_000,
  reconnectMaxAttempts,
  ackTimeout,
  maxRetries,
  ...server
}: ConnectionOptions): LinkOptions & SendingOptions {
  return {
    ...server,
    tls,
    tlsCheckValidity,
    heartbeatInterval: heartbeatInterval || 30_000,
    reconnectMaxAttempts: reconnectMaxAttempts || 10,
    ackTimeout: ackTimeout || 10_000,
    maxRetries: maxRetries || 3,
  };
}

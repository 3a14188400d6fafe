import { Emitter } from '../../core/async/emitter';
import { logWarn } from '../../core/log';
import { asFields } from '../../core/read';
import { listenTcp } from '../../platform/network/tcpServer';
import type {
  Identify,
  IncomingHandlers,
  IncomingSocket,
  TcpListener,
} from '../../platform/network/tcpServer.types';
import { AddressLocks } from './addressLocks';
import { cutFrames, encodePacket, type MigrationPacket } from './frames';
import { ErrorCodes, MIGRATION_PROTOCOL_VERSION, PacketType } from './packets';

export const TOKEN_LIFETIME = 120_000;
const HEARTBEAT_EVERY = 10_000;

/**
 * The source's end: lets in one client that knows the token. Its events tell only of that client,
 * so whoever else is in the network can neither end a transfer nor put words on the screen.
 */
export class MigrationServer extends Emitter<{
  connected: [token: string];
  packet: [MigrationPacket];
  error: [error: unknown];
  disconnected: [];
}> {
  private readonly locks = new AddressLocks();
  private listener?: TcpListener;
  private client?: IncomingSocket;
  private isAuthenticated = false;
  private token?: { text: string; createdAt: number };
  private heartbeat?: ReturnType<typeof setInterval>;

  constructor(private readonly accountId: string) {
    super();
  }

  /** Resolves to where it really listens. */
  async start(port: number, identify: Identify): Promise<{ host: string; port: number }> {
    this.listener = await listenTcp(port, {
      onConnection: socket => this.accept(socket),
      onError: error => this.emit('error', error),
      identify,
    });
    return this.listener;
  }

  /** What was sent before still arrives. */
  stop(): void {
    this.client?.end();
    this.forgetClient();
    this.listener?.close();
    this.listener = undefined;
  }

  setToken(text: string): void {
    this.token = { text, createdAt: Date.now() };
  }

  send(type: PacketType, seq: number, payload: unknown): void {
    if (this.client && this.isAuthenticated) write(this.client, encodePacket(type, seq, payload));
  }

  async drained(): Promise<void> {
    await this.client?.drained();
  }

  private accept(socket: IncomingSocket): IncomingHandlers {
    if (this.locks.isLocked(socket.address)) this.turnAway(socket);
    else if (this.isAuthenticated || !this.listener) socket.destroy();
    else {
      this.client?.destroy();
      this.client = socket;
    }

    const isTrusted = () => this.client === socket && this.isAuthenticated;
    const onError = (error: unknown) => {
      if (isTrusted()) this.emit('error', error);
      else logWarn('[MigrationServer] Connection without handshake:', error);
    };
    const onClose = () => {
      if (this.client !== socket) return;
      const wasTrusted = isTrusted();
      this.forgetClient();
      if (wasTrusted) this.emit('disconnected');
    };
    const onData = cutFrames({
      isTrusted,
      onError,
      onPacket: packet => {
        if (this.client !== socket || packet.type === PacketType.HEARTBEAT) return;
        if (packet.type === PacketType.HANDSHAKE_REQ) this.handshake(socket, packet.payload);
        else if (isTrusted()) this.emit('packet', packet);
      },
      onTooLong: error => {
        socket.destroy();
        onError(error);
        onClose();
      },
    });
    return { onData, onError, onClose };
  }

  private handshake(socket: IncomingSocket, payload: unknown): void {
    const { token, protocolVersion, targetAccountId } = asFields(payload);
    const fail = (reason: string) => {
      this.locks.recordFailure(socket.address);
      refuse(socket, reason);
    };
    if (this.locks.isLocked(socket.address)) this.turnAway(socket);
    else if (protocolVersion !== MIGRATION_PROTOCOL_VERSION) {
      refuse(socket, ErrorCodes.PROTOCOL_UNSUPPORTED);
    } else if (targetAccountId !== this.accountId) refuse(socket, ErrorCodes.ACCOUNT_MISMATCH);
    else if (!this.token) fail('No token set');
    else if (Date.now() - this.token.createdAt > TOKEN_LIFETIME) fail('Token expired');
    else if (token !== this.token.text) fail('Token mismatch');
    else this.admit(socket, this.token.text);
  }

  private admit(socket: IncomingSocket, token: string): void {
    this.token = undefined;
    this.locks.forgive(socket.address);
    this.isAuthenticated = true;
    this.heartbeat = setInterval(
      () => this.send(PacketType.HEARTBEAT, 0, { t: Date.now() }),
      HEARTBEAT_EVERY,
    );
    this.emit('connected', token);
  }

  private turnAway(socket: IncomingSocket): void {
    refuse(socket, 'Too many attempts');
    socket.end();
    if (this.client === socket) this.forgetClient();
  }

  private forgetClient(): void {
    clearInterval(this.heartbeat);
    this.client = undefined;
    this.isAuthenticated = false;
  }
}

const refuse = (socket: IncomingSocket, reason: string) =>
  write(socket, encodePacket(PacketType.HANDSHAKE_NAK, 0, { reason }));

function write(socket: IncomingSocket, frame: Uint8Array): void {
  try {
    socket.write(frame);
  } catch {
    // It is closed, and will say so.
  }
}

import { Emitter } from '../../core/async/emitter';
import { connectTcp } from '../../platform/network/tcp';
import type { TcpSocket } from '../../platform/network/tcp.types';
import { device } from '../../platform/system/device';
import { cutFrames, encodePacket, type MigrationPacket } from './frames';
import { MIGRATION_PROTOCOL_VERSION, PacketType } from './packets';

/** A source beats every ten seconds; one that has left the network closes nothing. */
const SILENCE_AT_MOST = 120_000;

/** An iPhone asks the person at the first connection within the network, and lets that one fail. */
const ASKS_AT_MOST = device.os === 'ios' ? 30_000 : 0;
const TRIES_EVERY = 1000;

/** The target's end. A connection that is lost stays so. */
export class MigrationClient extends Emitter<{
  connected: [];
  packet: [MigrationPacket];
  error: [error: unknown];
  disconnected: [];
}> {
  private socket?: TcpSocket;
  private seq = 0;
  private silence?: ReturnType<typeof setTimeout>;

  connect(host: string, port: number): void {
    let isAdmitted = false;
    const onError = (error: unknown) => void this.emit('error', error);
    const onClose = () => {
      this.disconnect();
      this.emit('disconnected');
    };
    const awaitMore = () => {
      clearTimeout(this.silence);
      this.silence = setTimeout(onClose, SILENCE_AT_MOST);
    };
    const onData = cutFrames({
      isTrusted: () => isAdmitted,
      onPacket: packet => {
        if (!this.socket) return;
        awaitMore();
        isAdmitted ||= packet.type === PacketType.HANDSHAKE_ACK;
        this.emit('packet', packet);
      },
      onError,
      onTooLong: error => {
        onError(error);
        onClose();
      },
    });
    let triesUntil = Date.now() + ASKS_AT_MOST;
    const onConnect = () => {
      triesUntil = 0;
      this.emit('connected');
    };
    const onFailure = (error: unknown) => {
      if (Date.now() >= triesUntil || !String(error).includes('No route to host')) {
        onError(error);
        return;
      }
      this.socket?.destroy();
      setTimeout(() => this.socket && open(), TRIES_EVERY);
    };
    const open = () => {
      this.socket = connectTcp(
        { host, port, tls: false, tlsCheckValidity: false },
        { onConnect, onData, onError: onFailure, onClose },
      );
    };
    open();
    awaitMore();
  }

  disconnect(): void {
    clearTimeout(this.silence);
    this.socket?.destroy();
    this.socket = undefined;
  }

  send(type: PacketType, payload: unknown): void {
    try {
      this.socket?.write(encodePacket(type, this.seq++, payload));
    } catch {
      // It is closed, and will say so.
    }
  }

  sendHandshake(token: string, targetAccountId: string): void {
    const protocolVersion = MIGRATION_PROTOCOL_VERSION;
    this.send(PacketType.HANDSHAKE_REQ, { token, protocolVersion, targetAccountId });
  }

  sendAck(payload: object): void {
    this.send(PacketType.ACK, payload);
  }

  sendFileSkip(url: string): void {
    this.send(PacketType.FILE_SKIP, { url });
  }
}

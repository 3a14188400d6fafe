import { Emitter } from '../../core/async/emitter';
import { connectTcp } from '../../platform/network/tcp';
import type { TcpSocket } from '../../platform/network/tcp.types';
import { cutFrames, encodePacket, type MigrationPacket } from './frames';
import { MIGRATION_PROTOCOL_VERSION, PacketType } from './packets';

/** A source beats every ten seconds; one that has left the network closes nothing. */
const SILENCE_AT_MOST = 120_000;

/** The target's end. It never connects again by itself. */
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
    this.socket = connectTcp(
      { host, port, tls: false, tlsCheckValidity: false },
      { onConnect: () => this.emit('connected'), onData, onError, onClose },
    );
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

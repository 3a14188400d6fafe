import { asFields, type Fields } from '../core/read';
import type { MigrationPacket } from './wire/frames';
import { PacketType } from './wire/packets';

export const ANSWER_WITHIN = 120_000;

/**
 * The source's wait for the answer to its last packet. An answer names no packet; only those about
 * a file name the file. By that an answer that comes too late is told from the next one.
 */
export class Answers {
  private waiter?: { url?: string; take(packet: MigrationPacket): void; fail(error: Error): void };

  /** With an address: the answer about that file, which may be a refusal. */
  next(url?: string): Promise<{ isRefusal: boolean; fields: Fields }> {
    return new Promise((resolve, reject) => {
      const end = () => {
        clearTimeout(timer);
        this.waiter = undefined;
      };
      const fail = (error: Error) => {
        end();
        reject(error);
      };
      const take = ({ type, payload }: MigrationPacket) => {
        end();
        resolve({ isRefusal: type === PacketType.FILE_SKIP, fields: asFields(payload) });
      };
      const timer = setTimeout(
        () => fail(new Error('Timeout waiting for packet ACK')),
        ANSWER_WITHIN,
      );
      this.waiter = { url, take, fail };
    });
  }

  hear(packet: MigrationPacket): void {
    const { waiter } = this;
    if (!waiter || asFields(packet.payload).url !== waiter.url) return;
    const isRefusal = packet.type === PacketType.FILE_SKIP && waiter.url !== undefined;
    if (packet.type === PacketType.ACK || isRefusal) waiter.take(packet);
  }

  giveUp(): void {
    this.waiter?.fail(new Error('CANCELLED'));
  }
}

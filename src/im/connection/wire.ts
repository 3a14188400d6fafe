/**
 * How packets travel over TCP, the same for client and service: the length of the body as 4 bytes,
 * big-endian, then the packet as UTF-8 JSON.
 */
import type { ProtocolPacket } from './protocol';

export const MAX_BODY = 16 * 1024 * 1024;
const HEADER = 4;

export class FrameTooLargeError extends Error {
  override name = 'FrameTooLargeError';
}

export function encodePacket(packet: ProtocolPacket): Uint8Array {
  const body = new TextEncoder().encode(JSON.stringify(packet));
  if (body.length > MAX_BODY) throw new FrameTooLargeError(`packet of ${body.length} bytes`);
  const frame = new Uint8Array(HEADER + body.length);
  new DataView(frame.buffer).setUint32(0, body.length);
  frame.set(body, HEADER);
  return frame;
}

export interface PacketDecoder {
  /** Takes the next bytes in any portions. Throws when they can't be a packet: close the connection. */
  feed(chunk: Uint8Array): void;
  /** Part of a packet is here, and the rest on its way. */
  isWithinPacket(): boolean;
  /** Forgets a partly received packet. */
  clear(): void;
}

/** Each packet is reported once, in the order of the stream. `longest` is asked before each. */
export function packetDecoder(
  onPacket: (packet: ProtocolPacket) => void,
  longest = () => MAX_BODY,
): PacketDecoder {
  let buffer = new Uint8Array(4096);
  let start = 0;
  let end = 0;

  function append(chunk: Uint8Array): void {
    if (end + chunk.length > buffer.length) {
      const size = end - start + chunk.length;
      const target =
        size > buffer.length ? new Uint8Array(Math.max(size, buffer.length * 2)) : buffer;
      target.set(buffer.subarray(start, end));
      [buffer, start, end] = [target, 0, end - start];
    }
    buffer.set(chunk, end);
    end += chunk.length;
  }

  return {
    feed(chunk) {
      append(chunk);
      while (end - start >= HEADER) {
        const size = new DataView(buffer.buffer, buffer.byteOffset + start).getUint32(0);
        if (size > longest()) throw new FrameTooLargeError(`frame of ${size} bytes`);
        if (end - start < HEADER + size) return;
        const body = buffer.subarray(start + HEADER, start + HEADER + size);
        start += HEADER + size;
        onPacket(JSON.parse(new TextDecoder().decode(body)) as ProtocolPacket);
      }
      if (start === end) start = end = 0;
    },
    isWithinPacket: () => end > start,
    clear() {
      start = end = 0;
    },
  };
}

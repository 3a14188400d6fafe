/** A frame: the number of bytes that follow (4), the type (1), the packet's number (4), JSON. */

export const PACKET_HEADER_SIZE = 9;
const LENGTH_SIZE = 4;

/** A peer that announces more than this is not listened to any longer. */
const LONGEST_FRAME = { beforeHandshake: 64 * 1024, afterHandshake: 16 * 1024 * 1024 };

export interface MigrationPacket {
  type: number;
  seq: number;
  payload: unknown;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true });

export function encodePacket(type: number, seq: number, payload: unknown = null): Uint8Array {
  const body = encoder.encode(payload === null ? '' : JSON.stringify(payload));
  const frame = new Uint8Array(PACKET_HEADER_SIZE + body.length);
  const header = viewOf(frame);
  header.setUint32(0, frame.length - LENGTH_SIZE);
  header.setUint8(4, type);
  header.setUint32(5, seq);
  frame.set(body, PACKET_HEADER_SIZE);
  return frame;
}

export function decodePacket(frame: Uint8Array): MigrationPacket {
  if (frame.length < PACKET_HEADER_SIZE) throw new Error('Frame too short');
  const header = viewOf(frame);
  const body = frame.subarray(PACKET_HEADER_SIZE);
  return {
    type: header.getUint8(4),
    seq: header.getUint32(5),
    payload: body.length === 0 ? null : JSON.parse(decoder.decode(body)),
  };
}

interface FrameHandlers {
  isTrusted(): boolean;
  onPacket(packet: MigrationPacket): void;
  /** One frame could not be read; the next may be. */
  onError(error: unknown): void;
  /** Nothing is read after it. */
  onTooLong(error: Error): void;
}

/** Makes what takes the reads of one connection. Each byte is copied once. */
export function cutFrames(handlers: FrameHandlers): (chunk: Uint8Array) => void {
  const length = new Uint8Array(LENGTH_SIZE);
  /** What is being filled: the length, then the frame that it announces. */
  let filling: Uint8Array | null = length;
  let filled = 0;

  function beginFrame(): void {
    const size = viewOf(length).getUint32(0);
    if (size > LONGEST_FRAME[handlers.isTrusted() ? 'afterHandshake' : 'beforeHandshake']) {
      filling = null;
      handlers.onTooLong(new Error('Frame too long'));
      return;
    }
    filling = new Uint8Array(LENGTH_SIZE + size);
    filling.set(length);
  }

  function endFrame(frame: Uint8Array): void {
    filling = length;
    filled = 0;
    let packet: MigrationPacket;
    try {
      packet = decodePacket(frame);
    } catch (error) {
      handlers.onError(error);
      return;
    }
    handlers.onPacket(packet);
  }

  return chunk => {
    let at = 0;
    while (filling) {
      const part = chunk.subarray(at, at + filling.length - filled);
      filling.set(part, filled);
      filled += part.length;
      at += part.length;
      if (filled < filling.length) return;
      if (filling === length) beginFrame();
      else endFrame(filling);
    }
  };
}

const viewOf = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset, bytes.length);

/** One phone's TCP connection: packets in and out, with the misbehaviour that was ordered. */
import type { Socket } from 'node:net';
import { asFields } from '../../../src/core/read';
import { CommandType, type ProtocolPacket } from '../../../src/im/connection/protocol';
import {
  encodePacket,
  FrameTooLargeError,
  MAX_BODY,
  packetDecoder,
} from '../../../src/im/connection/wire';
import { inOneTurn, servedAt, workFor } from '../../beside/turns';
import type { Faults } from '../../testing/faults';

export interface Link {
  /** False for a packet that no frame can hold: it is left out, and the connection goes on. */
  send(packet: ProtocolPacket): boolean;
  /** Bytes that were sent, and that the phone has not taken yet. */
  unread(): number;
  close(): void;
}

/** Bytes. Before a login nobody has anything longer to say. */
const LONGEST_LOGIN = 64 * 1024;
/** Bytes. To read so little costs less than a turn. */
const SHORT = 4096;
/** Milliseconds. Of what comes at once, the rest waits until everybody else has had a turn. */
const LONGEST_TURN = 10;
/** Bytes. Whoever leaves so much unread gets no further answer until it has arrived. */
export const MOST_UNREAD = 8 * 1024 * 1024;

/** Milliseconds for what was sent before a connection is closed. */
const LAST_WORDS = 5_000;

export interface LinkSettings {
  /** Milliseconds after which a phone is gone that neither says nor takes anything. */
  silence: number;
}

interface LinkEvents {
  packet(packet: ProtocolPacket): void;
  /** All that was sent has left. */
  drain(): void;
  close(): void;
  failure(error: unknown): void;
  /** The user who is logged in here, for rules that misbehave towards one person only. */
  userId(): string | undefined;
}

export function openLink(
  socket: Socket,
  faults: Faults,
  settings: LinkSettings,
  on: LinkEvents,
): Link {
  const write = splittingWriter(socket, faults);

  function judged(
    packet: ProtocolPacket,
    direction: 'in' | 'out',
    pass: (packet: ProtocolPacket) => void,
  ): void {
    const verdict = faults.judgePacket(packet, { direction, userId: on.userId() }) ?? 'pass';
    if (typeof verdict === 'object') {
      setTimeout(() => socket.destroyed || pass(packet), verdict.delay).unref();
    } else if (verdict === 'disconnect') socket.destroy();
    else if (verdict !== 'drop') {
      pass(packet);
      if (verdict === 'duplicate') pass(packet);
    }
  }

  const { remoteAddress: address = '' } = socket;
  const waiting: ProtocolPacket[] = [];
  /** Bytes since the last whole packet. */
  let heard = 0;
  let turnEnds = 0;
  const unread = () => socket.writableLength;
  const isBehind = () => unread() > MOST_UNREAD;
  const isMyTurn = () => performance.now() < turnEnds && !isBehind();
  function take(packet: ProtocolPacket): void {
    // What follows a cut never arrived, even where the phone keeps its own side open.
    if (socket.writable) judged(packet, 'in', on.packet);
  }

  const decoder = packetDecoder(
    packet => {
      if (!isPacket(packet)) throw new Error('a packet with fields of other types');
      heard = 0;
      if (waiting.length === 0 && isMyTurn()) take(packet);
      else waiting.push(packet);
    },
    () => (on.userId() ? MAX_BODY : LONGEST_LOGIN),
  );
  socket.setNoDelay(true);
  function contained(act: () => void): void {
    try {
      act();
    } catch (error) {
      // After bytes that are no packet nothing that follows can be trusted either.
      on.failure(error);
      socket.destroy();
    }
  }
  /** While it is behind, it isn't heard: then it is there as long as its network takes something. */
  const taken = () => socket.bytesWritten - unread();
  let takenBefore = 0;
  const silence = setTimeout(() => {
    const isTaking = isBehind() && taken() > takenBefore;
    takenBefore = taken();
    if (isTaking) silence.refresh();
    else socket.destroy();
  }, settings.silence).unref();

  function takeTurn(act: () => void): void {
    silence.refresh();
    turnEnds = performance.now() + LONGEST_TURN;
    contained(act);
    turnEnds = 0;
    const goOn = () => inMyTurn(takeWaiting);
    if (isBehind()) socket.once('drain', goOn);
    else if (waiting.length > 0) goOn();
    else socket.resume();
  }
  function inMyTurn(act: () => void): void {
    const userId = on.userId();
    const take = () => takeTurn(act);
    void (userId ? workFor(userId, take) : servedAt(address, () => inOneTurn(take)));
  }
  function takeWaiting(): void {
    while (isMyTurn()) {
      const packet = waiting.shift();
      if (!packet) break;
      take(packet);
    }
  }
  socket.on('data', chunk => {
    socket.pause();
    heard += chunk.length;
    const hear = () => decoder.feed(chunk);
    if (!on.userId() || heard > SHORT) return inMyTurn(hear);
    contained(hear);
    // In a large group each message brings hundreds of receipts: these wait for no turn.
    const isReceipts = waiting.every(({ type }) => type === CommandType.RECEIVED);
    (isReceipts ? takeTurn : inMyTurn)(takeWaiting);
  });
  socket.on('drain', () => contained(on.drain));
  // A broken connection closes as well, which is all that matters here.
  socket.on('error', () => {});
  socket.on('close', () => {
    clearTimeout(silence);
    contained(on.close);
  });

  return {
    send(packet) {
      try {
        const bytes = encodePacket(packet);
        judged(packet, 'out', () => write(bytes));
        return true;
      } catch (error) {
        if (!(error instanceof FrameTooLargeError)) throw error;
        on.failure(error);
        return false;
      }
    },
    unread,
    close() {
      socket.destroySoon();
      // Whoever doesn't take the last words goes without them.
      setTimeout(() => socket.destroy(), LAST_WORDS).unref();
    },
  };
}

function isPacket(value: unknown): value is ProtocolPacket {
  const { type, typeu, dataContent, from, to, fp } = asFields(value);
  const isOptional = (field: unknown, kind: string) => field === undefined || typeof field === kind;
  return (
    typeof type === 'number' &&
    isOptional(typeu, 'number') &&
    [dataContent, from, to, fp].every(text => isOptional(text, 'string'))
  );
}

/** All packets of one turn leave together, unless tests want them in pieces. */
function splittingWriter(socket: Socket, faults: Faults): (bytes: Uint8Array) => void {
  const pieces: Uint8Array[] = [];
  let corked = false;

  function writeNextPiece(): void {
    const piece = pieces.shift();
    if (!piece || socket.destroyed) return;
    socket.write(piece);
    // A later turn of the loop, so that the pieces arrive as chunks of their own.
    setImmediate(writeNextPiece);
  }

  return bytes => {
    if (socket.destroyed) return;
    const sizes = faults.splitSizes;
    if (sizes || pieces.length > 0) {
      const idle = pieces.length === 0;
      pieces.push(...cut(bytes, sizes ?? [bytes.length]));
      if (idle) writeNextPiece();
      return;
    }
    if (!corked) {
      corked = true;
      socket.cork();
      process.nextTick(() => {
        corked = false;
        socket.uncork();
      });
    }
    socket.write(bytes);
  };
}

function cut(bytes: Uint8Array, sizes: readonly number[]): Uint8Array[] {
  const pieces: Uint8Array[] = [];
  for (let start = 0, turn = 0; start < bytes.length; turn += 1) {
    const size = Math.max(1, sizes[turn % sizes.length] ?? bytes.length);
    pieces.push(bytes.subarray(start, start + size));
    start += size;
  }
  return pieces;
}

/** What the connection needs of the world around it; tests hand in their own. */
import type { ConnectTcp } from '../../platform/network/tcp.types';
import type { Device } from '../../platform/system/device.types';
import type { ProtocolPacket } from './protocol';

export interface Clock {
  now(): number;
  /** Returns what cancels it. */
  after(milliseconds: number, run: () => void): () => void;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  after: (milliseconds, run) => {
    const timer = setTimeout(run, milliseconds);
    return () => clearTimeout(timer);
  },
};

/** The stored packets that the server has not accepted yet. */
export interface Outbox {
  enqueue(packet: ProtocolPacket): Promise<void>;
  listOrdered(): Promise<{ fingerPrint: string; protocol: ProtocolPacket }[]>;
  markAttempt(fingerPrint: string): Promise<void>;
  delete(fingerPrint: string): Promise<void>;
}

export interface Dependencies {
  connectTcp: ConnectTcp;
  clock: Clock;
  /** Uniform in [0, 1). */
  random(): number;
  uuid(): string;
  outbox: Outbox;
  os: Device['os'];
  /** Every id that the signed-in user goes by, without device suffix. */
  ownIds(): readonly string[];
}

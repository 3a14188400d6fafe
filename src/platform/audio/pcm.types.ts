/** Live sound travels in frames: 20 ms of one channel, 16-bit samples, the low byte first. */
export const SAMPLE_RATE = 16_000;
export const FRAME_MS = 20;
export const FRAME_SAMPLES = (SAMPLE_RATE * FRAME_MS) / 1000;

/**
 * Resolves with the function that turns it off. A refusal is a `PermissionRefusedError`. On a phone the
 * player comes first: it sets up the sound of both.
 */
export type OpenMicrophone = (onFrame: (frame: Uint8Array) => void) => Promise<() => void>;

/**
 * In a call, what comes late is only delay: the player holds 600 ms at most, and catches up after a
 * stall. Speech that is read out may come much faster than it plays, and is heard to its end, from the
 * loudspeaker where there is no headset.
 */
export type PlayerKind = 'call' | 'speech';

/** Gathers 80 ms before it plays. */
export interface PcmPlayer {
  enqueue(frame: Uint8Array): void;
  /** Drops what has not been heard yet. */
  clear(): void;
  /** From 0 to 1, which it is at first. */
  setVolume(volume: number): void;
  /** Of a call: off, as at first, it sounds from the earpiece or a headset. */
  setLoudspeaker(isOn: boolean): void;
  close(): void;
}

export type OpenPlayer = (kind: PlayerKind) => Promise<PcmPlayer>;

/** A copy: behind a frame's type the bytes stand at an odd place, where no samples can begin. */
export const samplesOf = (frame: Uint8Array) =>
  new Int16Array(Uint8Array.from(frame).buffer, 0, frame.length >> 1);

export const bytesOf = ({ buffer, byteOffset, byteLength }: Int16Array) =>
  new Uint8Array(buffer, byteOffset, byteLength);

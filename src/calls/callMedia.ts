/** What carries a call: the relay for sound, a room for video. Each serves one call. */
import type { Switches } from './callMachine';

export interface CallMedia {
  /** The caller's: before anybody is rung. */
  prepare?(): Promise<void>;
  /** The caller's: while it rings. Never rejects. */
  warmUp?(): Promise<void>;
  /** The call is answered: microphone and camera come on. */
  join(): Promise<void>;
  apply(switches: Switches): void;
  /** For good, whatever is under way: what opens afterwards is closed at once. */
  close(): void;
}

/** Of its socket's attempts to come back: few and quick, so that nobody is left talking into silence. */
export const RETRIES = { retryDelays: [500, 1000, 2000], retryWindow: 5000 };

/** A step's failure, with the words that end the call. */
export class CallFailure extends Error {
  override name = 'CallFailure';
}

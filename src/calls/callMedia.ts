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

/** A step's failure, with the words that end the call. */
export class CallFailure extends Error {
  override name = 'CallFailure';
}

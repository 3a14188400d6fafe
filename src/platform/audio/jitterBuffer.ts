/** Decides what of the sound that arrives is handed to the player's own queue, and when. */
import { FRAME_MS, type PlayerKind } from './pcm.types';

/** In frames. */
const PRE_BUFFER = 4;
const CAPACITY = 30;
const SECOND = 1000 / FRAME_MS;

interface Queued {
  id: string;
  withdraw(): void;
}

export class JitterBuffer {
  private gathered: Uint8Array[] = [];
  private gathering?: ReturnType<typeof setTimeout>;
  /** With the player, which is in the middle of the first. */
  private queued: Queued[] = [];
  private playedCount = 0;
  private fewest = Number.POSITIVE_INFINITY;

  constructor(
    private readonly kind: PlayerKind,
    private readonly handOver: (frame: Uint8Array) => Queued,
  ) {}

  add(frame: Uint8Array): void {
    if (this.queued.length > 0) {
      this.queue(frame);
      return;
    }
    const count = this.gathered.push(frame);
    // By time only a short tail: timers stand still while another app is in front.
    if (count === 1) this.gathering = setTimeout(() => this.start(), PRE_BUFFER * FRAME_MS);
    if (count === PRE_BUFFER) this.start();
  }

  played(id: string): void {
    this.queued.splice(0, this.queued.findIndex(frame => frame.id === id) + 1);
    // What lay unused for a whole second is only delay.
    this.fewest = Math.min(this.fewest, this.queued.length);
    if (++this.playedCount % SECOND !== 0) return;
    this.drop(this.fewest - PRE_BUFFER);
    this.fewest = Number.POSITIVE_INFINITY;
  }

  clear(): void {
    clearTimeout(this.gathering);
    this.gathered = [];
    this.queued = [];
  }

  private start(): void {
    clearTimeout(this.gathering);
    for (const frame of this.gathered.splice(0)) this.queue(frame);
  }

  private queue(frame: Uint8Array): void {
    this.drop(this.queued.push(this.handOver(frame)) - CAPACITY);
  }

  private drop(count: number): void {
    if (this.kind === 'speech') return;
    for (const frame of this.queued.splice(1, count)) frame.withdraw();
  }
}

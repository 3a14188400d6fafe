/** The sound of one call. Frames name no speaker, so each listener gets the others as one. */
import { clamp } from '../../src/core/clamp';
import { FRAME_MS, FRAME_SAMPLES } from '../../src/platform/audio/pcm.types';

/** In frames. A voice joins the mix with one in reserve. */
const JOINS_AT = 2;
const CAPACITY = 10;
const SECOND = 1000 / FRAME_MS;

export interface Seat {
  hear(frame: Int16Array): void;
}

interface Voice {
  frames: Int16Array[];
  isSpeaking: boolean;
  /** The fewest frames that waited in this second. */
  fewest: number;
}

export class Mixer {
  private readonly voices = new Map<Seat, Voice>();
  private timer?: NodeJS.Timeout;
  private ticks = 0;

  get isEmpty(): boolean {
    return this.voices.size === 0;
  }

  join(seat: Seat): void {
    this.voices.set(seat, { frames: [], isSpeaking: false, fewest: 0 });
    if (this.voices.size <= 2 || this.timer) return;
    // Counted by the clock, since timers come late. Looked at often: what a frame waits is delay.
    let due = performance.now();
    this.timer = setInterval(() => {
      for (; due <= performance.now(); due += FRAME_MS) this.mix();
    }, FRAME_MS / 10);
  }

  leave(seat: Seat): void {
    this.voices.delete(seat);
    if (this.voices.size > 2) return;
    clearInterval(this.timer);
    this.timer = undefined;
    for (const voice of this.voices.values()) voice.frames = [];
  }

  speak(seat: Seat, frame: Int16Array): void {
    const voice = this.voices.get(seat);
    if (!voice) return;
    if (this.timer) {
      if (voice.frames.push(frame) > CAPACITY) voice.frames.shift();
    } else {
      // Between two there is nothing to mix and nothing to wait for.
      for (const other of this.voices.keys()) if (other !== seat) other.hear(frame);
    }
  }

  private mix(): void {
    const isSecondOver = ++this.ticks % SECOND === 0;
    const spoken = new Map<Seat, Int16Array>();
    const sum = new Int32Array(FRAME_SAMPLES);
    for (const [seat, voice] of this.voices) {
      const frame = nextFrame(voice, { isSecondOver });
      if (!frame) continue;
      spoken.set(seat, frame);
      sum.set(sum.map((sample, at) => sample + (frame[at] ?? 0)));
    }
    for (const seat of this.voices.keys()) {
      const own = spoken.get(seat);
      if (spoken.size === (own ? 1 : 0)) continue;
      seat.hear(Int16Array.from(sum, (sample, at) => toSample(sample - (own?.[at] ?? 0))));
    }
  }
}

function nextFrame(voice: Voice, { isSecondOver }: { isSecondOver: boolean }) {
  const { frames } = voice;
  voice.fewest = Math.min(voice.fewest, frames.length);
  if (isSecondOver) {
    // What lay unused for a whole second is only delay.
    frames.splice(0, voice.fewest - JOINS_AT);
    voice.fewest = CAPACITY;
  }
  voice.isSpeaking = frames.length >= (voice.isSpeaking ? 1 : JOINS_AT);
  return voice.isSpeaking ? frames.shift() : undefined;
}

const toSample = (level: number) => clamp(level, -32_768, 32_767);

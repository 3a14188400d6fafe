/** Hears when somebody begins to speak and when they have finished. */
import { FRAME_SAMPLES } from '../../src/platform/audio/pcm.types';

/** In frames of 20 ms. */
const BEGINS_AFTER = 3;
const ENDS_AFTER = 30;
const LONGEST = 1500;
const ROOM_MEMORY = 150;
/** Of 32,767: what stays below is a silent room. */
export const AUDIBLE = 300;
const ABOVE_THE_ROOM = 2.5;

export class VoiceActivity {
  private isSpeaking = false;
  /** Loud frames in a row before speech, quiet ones in a row during it. */
  private streak = 0;
  private readonly levels: number[] = [];
  private readonly frames: Int16Array[] = [];

  constructor(private readonly on: { begin(): void; end(sound: Int16Array): void }) {}

  hear(frame: Int16Array): void {
    const level = Math.hypot(...frame) / Math.sqrt(frame.length);
    if (this.levels.push(level) > ROOM_MEMORY) this.levels.shift();
    const isLoud = level > Math.max(AUDIBLE, ABOVE_THE_ROOM * Math.min(...this.levels));
    this.streak = isLoud === this.isSpeaking ? 0 : this.streak + 1;
    this.frames.push(frame);

    if (this.isSpeaking) {
      if (this.streak >= ENDS_AFTER || this.frames.length >= LONGEST) this.finish();
    } else if (!isLoud) {
      this.frames.length = 0;
    } else if (this.streak >= BEGINS_AFTER) {
      [this.isSpeaking, this.streak] = [true, 0];
      this.on.begin();
    }
  }

  /** Also for when no more frames come: a muted phone sends none. */
  finish(): void {
    if (!this.isSpeaking) return;
    const spoken = this.frames.splice(0).slice(0, -this.streak || undefined);
    [this.isSpeaking, this.streak] = [false, 0];
    const sound = new Int16Array(spoken.length * FRAME_SAMPLES);
    for (const [index, frame] of spoken.entries()) sound.set(frame, index * FRAME_SAMPLES);
    this.on.end(sound);
  }
}

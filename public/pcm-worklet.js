/**
 * Live sound on the browser's audio thread, where a busy page can't hold it up. The context runs at
 * 16,000 Hz, so `process` comes every 8 ms with 128 samples. src/platform/audio/pcm.web.ts loads it.
 */
const FRAME_SAMPLES = 320;
/** In frames of 20 ms. */
const PRE_BUFFER = 4;
const CAPACITY = 30;
/** In turns of `process`. Gathering goes by time, so that a short tail is played too. */
const GATHERING = 9;
const SECOND = 125;

class Microphone extends AudioWorkletProcessor {
  frame = new Int16Array(FRAME_SAMPLES);
  filled = 0;

  process([[input = []]]) {
    for (const sample of input) {
      this.frame[this.filled++] = Math.max(-1, Math.min(1, sample)) * 32767;
      if (this.filled < FRAME_SAMPLES) continue;
      this.port.postMessage(this.frame.buffer);
      this.filled = 0;
    }
    return true;
  }
}

/** The jitter buffer. Its first frame is being played; whatever is dropped comes after it. */
class Player extends AudioWorkletProcessor {
  frames = [];
  position = 0;
  waited = 0;
  turns = 0;
  fewest = Number.POSITIVE_INFINITY;

  constructor() {
    super();
    this.port.onmessage = ({ data }) => {
      if (data === 'clear') [this.frames, this.position] = [[], 0];
      else if (this.frames.push(new Int16Array(data)) > CAPACITY) this.frames.splice(1, 1);
    };
  }

  process(_inputs, [[output]]) {
    this.waited = this.frames.length > 0 ? this.waited + 1 : 0;
    if (this.waited > GATHERING) this.play(output);
    this.trim();
    return true;
  }

  play(output) {
    for (let index = 0; index < output.length && this.frames.length > 0; index++) {
      output[index] = this.frames[0][this.position++] / 32768;
      if (this.position < this.frames[0].length) continue;
      this.frames.shift();
      this.position = 0;
    }
  }

  /** What lay unused for a whole second is only delay. */
  trim() {
    this.fewest = Math.min(this.fewest, this.frames.length);
    if (++this.turns % SECOND !== 0) return;
    this.frames.splice(1, this.fewest - PRE_BUFFER);
    this.fewest = Number.POSITIVE_INFINITY;
  }
}

registerProcessor('microphone', Microphone);
registerProcessor('player', Player);

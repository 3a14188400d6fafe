/**
 * Live sound on the browser's audio thread, where a busy page can't hold it up. The context runs at
 * 16,000 Hz, so `process` comes every 8 ms with 128 samples. src/platform/audio/pcm.web.ts loads it.
 */
const FRAME_SAMPLES = 320;

/** Goes on until the page says "end". */
class Processor extends AudioWorkletProcessor {
  goesOn = true;

  constructor() {
    super();
    this.port.onmessage = ({ data }) => {
      if (data === 'end') this.goesOn = false;
      else this.take(data);
    };
  }
}

class Microphone extends Processor {
  frame = new Int16Array(FRAME_SAMPLES);
  filled = 0;

  process([[input = []]]) {
    for (const sample of input) {
      this.frame[this.filled++] = Math.max(-1, Math.min(1, sample)) * 32767;
      if (this.filled < FRAME_SAMPLES) continue;
      this.port.postMessage(this.frame.buffer);
      this.filled = 0;
    }
    return this.goesOn;
  }
}

/** Plays one frame after the other, and tells which it has finished. What it gets is the page's to decide. */
class Player extends Processor {
  frames = [];
  position = 0;

  take({ id, samples, withdraw }) {
    if (samples) this.frames.push({ id, samples });
    // Too late for the one that is being played.
    else if (withdraw)
      this.frames = this.frames.filter(({ id }, at) => at === 0 || id !== withdraw);
    else [this.frames, this.position] = [[], 0];
  }

  process(_inputs, [[output]]) {
    for (let index = 0; index < output.length && this.frames.length > 0; index++) {
      const [{ id, samples }] = this.frames;
      output[index] = samples[this.position++] / 32768;
      if (this.position < samples.length) continue;
      this.frames.shift();
      this.position = 0;
      this.port.postMessage(id);
    }
    return this.goesOn;
  }
}

registerProcessor('microphone', Microphone);
registerProcessor('player', Player);

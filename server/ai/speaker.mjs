/** Speaks Mandarin, in a thread of its own: a sentence would hold up every connection. */
import { parentPort } from 'node:worker_threads';
import load from '@echogarden/espeak-ng-emscripten';

const voice = new (await load()).eSpeakNGWorker();
voice.set_voice('cmn');

parentPort.on('message', ({ text, sampleRate, port }) => {
  const parts = [];
  // The voice would obey marks: a few that ask for silence fill the memory, while others wait to hear.
  voice.synthesize(text.replaceAll('<', '&lt;'), samples => {
    if (samples) parts.push([...samples]);
    return false;
  });
  port.postMessage(resample(parts.flat(), voice.get_samplerate() / sampleRate));
});

const resample = (samples, step) =>
  Int16Array.from({ length: Math.floor(samples.length / step) }, (_, index) => {
    const [before, share] = [Math.floor(index * step), (index * step) % 1];
    return samples[before] * (1 - share) + (samples[before + 1] ?? 0) * share;
  });

import { keepBlob } from '../media/blobs.web';
import { PermissionRefusedError } from '../privacy/permissions.types';
import { FRAME_MS, SAMPLE_RATE, samplesOf } from './pcm.types';
import { openMicrophone } from './pcm.web';
import {
  BIT_RATE,
  PROGRESS_INTERVAL,
  type RecordingProgress,
  type StartRecording,
} from './recorder.types';

const FOLDER = 'recordings';
/** What phones record. */
const FORMATS = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4'];

export const startRecording: StartRecording = onProgress => {
  const mimeType = FORMATS.find(format => MediaRecorder.isTypeSupported(format));
  return mimeType ? record(mimeType, onProgress) : recordPlainly(onProgress);
};

type Listener = (progress: RecordingProgress) => void;

async function record(mimeType: string, onProgress: Listener) {
  const stream = await navigator.mediaDevices
    .getUserMedia({ audio: { channelCount: 1 } })
    .catch(error => {
      throw error?.name === 'NotAllowedError' ? new PermissionRefusedError() : error;
    });
  const meter = createMeter(stream);
  const release = () => {
    meter.close();
    for (const track of stream.getTracks()) track.stop();
  };

  const parts: Blob[] = [];
  const recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: BIT_RATE });
  recorder.ondataavailable = ({ data }) => parts.push(data);
  // Also by itself: when the microphone is unplugged, or the encoder fails.
  const stopped = new Promise(resolve => recorder.addEventListener('stop', resolve));
  try {
    recorder.start();
  } catch (error) {
    release();
    throw error;
  }
  const startedAt = performance.now();
  const timer = setInterval(() => {
    if (recorder.state !== 'recording') return;
    onProgress({ position: performance.now() - startedAt, metering: meter.decibels() });
  }, PROGRESS_INTERVAL);

  return {
    async stop() {
      clearInterval(timer);
      recorder.stop();
      await stopped;
      release();
      const sound = new Blob(parts);
      if (sound.size === 0) throw new Error('Nothing was recorded');
      return keepBlob(sound, FOLDER, '.m4a');
    },
  };
}

/** Where the browser's own encoders make only what no iPhone plays. */
async function recordPlainly(onProgress: Listener) {
  const frames: Uint8Array<ArrayBuffer>[] = [];
  const close = await openMicrophone(frame => frames.push(Uint8Array.from(frame)));
  const timer = setInterval(() => {
    const last = frames.at(-1);
    if (!last) return;
    const samples = Float32Array.from(samplesOf(last), sample => sample / 0x8000);
    onProgress({ position: frames.length * FRAME_MS, metering: decibelsOf(samples) });
  }, PROGRESS_INTERVAL);
  return {
    async stop() {
      clearInterval(timer);
      close();
      if (frames.length === 0) throw new Error('Nothing was recorded');
      const size = frames.reduce((sum, { length }) => sum + length, 0);
      return keepBlob(new Blob([wavHeader(size), ...frames]), FOLDER, '.wav');
    },
  };
}

/** "RIFF", "WAVE", "fmt " and "data" with their sizes: one channel, 16 bits a sample, as frames have it. */
const wavHeader = (size: number) =>
  Uint32Array.of(
    ...[0x46464952, 36 + size, 0x45564157],
    ...[0x20746d66, 16, 0x10001, SAMPLE_RATE, 2 * SAMPLE_RATE, 0x100002],
    ...[0x61746164, size],
  );

function createMeter(stream: MediaStream) {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  return {
    decibels() {
      analyser.getFloatTimeDomainData(samples);
      return decibelsOf(samples);
    },
    close: () => context.close(),
  };
}

const decibelsOf = (samples: Float32Array) =>
  20 * Math.log10(Math.hypot(...samples) / Math.sqrt(samples.length));

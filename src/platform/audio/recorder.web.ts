import { keepBlob } from '../media/blobs.web';
import { PermissionRefusedError } from '../privacy/permissions.types';
import { BIT_RATE, PROGRESS_INTERVAL, type StartRecording } from './recorder.types';

/** The first is what phones record. A browser without that encoder takes the next that it has. */
const FORMATS = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4'];

export const startRecording: StartRecording = async onProgress => {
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
  const recorder = new MediaRecorder(stream, {
    mimeType: FORMATS.find(format => MediaRecorder.isTypeSupported(format)),
    audioBitsPerSecond: BIT_RATE,
  });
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
      return keepBlob(sound, 'recordings', '.m4a');
    },
  };
};

function createMeter(stream: MediaStream) {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  return {
    decibels() {
      analyser.getFloatTimeDomainData(samples);
      return 20 * Math.log10(Math.hypot(...samples) / Math.sqrt(samples.length));
    },
    close: () => context.close(),
  };
}

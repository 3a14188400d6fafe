import { AudioContext, AudioManager, AudioRecorder } from 'react-native-audio-api';
import InCallManager from 'react-native-incall-manager';
import { PermissionRefusedError } from '../privacy/permissions.types';
import { appActivity } from '../system/activity';
import { JitterBuffer } from './jitterBuffer';
import {
  bytesOf,
  FRAME_SAMPLES,
  type OpenMicrophone,
  type OpenPlayer,
  SAMPLE_RATE,
  samplesOf,
} from './pcm.types';
import { holdSession } from './session';

export const openMicrophone: OpenMicrophone = async onFrame => {
  if ((await AudioManager.requestRecordingPermissions()) !== 'Granted') {
    throw new PermissionRefusedError();
  }
  const recorder = new AudioRecorder();
  const frame = new Int16Array(FRAME_SAMPLES);
  let filled = 0;
  // The length is only a wish.
  const wanted = { sampleRate: SAMPLE_RATE, bufferLength: FRAME_SAMPLES, channelCount: 1 };
  recorder.onAudioReady(wanted, ({ buffer }) => {
    for (const sample of buffer.getChannelData(0)) {
      frame[filled++] = Math.max(-1, Math.min(1, sample)) * 32767;
      if (filled < FRAME_SAMPLES) continue;
      onFrame(bytesOf(frame.slice()));
      filled = 0;
    }
  });
  const result = await recorder.start();
  if (result.status === 'error') {
    recorder.clearOnAudioReady();
    throw new Error(result.message);
  }
  // An iPhone silences microphone and player for another app's video, and need not tell when that is over.
  const revival = setInterval(() => {
    if (recorder.isPaused() && appActivity.current() === 'active') recorder.resume();
  }, 1000);
  return () => {
    clearInterval(revival);
    recorder.clearOnAudioReady();
    recorder.stop().catch(() => {});
  };
};

export const openPlayer: OpenPlayer = async kind => {
  const isCall = kind === 'call';
  AudioManager.setAudioSessionOptions({
    iosCategory: 'playAndRecord',
    iosMode: isCall ? 'voiceChat' : 'videoChat',
    iosOptions: ['allowBluetoothHFP'],
  });
  const context = new AudioContext({ sampleRate: SAMPLE_RATE });
  const source = context.createBufferQueueSource();
  const jitter = new JitterBuffer(kind, frame => {
    const samples = Float32Array.from(samplesOf(frame), sample => sample / 32768);
    const buffer = context.createBuffer(1, samples.length, SAMPLE_RATE);
    buffer.copyToChannel(samples, 0);
    const id = source.enqueueBuffer(buffer);
    return { id, withdraw: () => source.dequeueBuffer(id) };
  });
  source.onBufferEnded = ({ bufferId }) => jitter.played(bufferId);
  const volume = context.createGain();
  source.connect(volume);
  volume.connect(context.destination);
  // Without both arguments it fails on its own default.
  source.start(0, 0);
  InCallManager.start({ media: isCall ? 'audio' : 'video' });
  const letGo = holdSession();
  return {
    enqueue: frame => frame.length > 1 && jitter.add(frame),
    clear() {
      jitter.clear();
      source.clearBuffers();
    },
    setVolume(value) {
      volume.gain.value = value;
    },
    // "Off" would mean the earpiece, also beside a headset; without a word the library looks for one.
    setLoudspeaker: isOn => InCallManager.setForceSpeakerphoneOn(isOn || (undefined as never)),
    close() {
      jitter.clear();
      InCallManager.stop();
      context.close().catch(() => {});
      letGo();
    },
  };
};

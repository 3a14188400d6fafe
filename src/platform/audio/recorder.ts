import { AudioModule, RecordingPresets } from 'expo-audio';
import { Platform } from 'react-native';
import { BIT_RATE, PROGRESS_INTERVAL, type StartRecording } from './recorder.types';
import { pauseMusic, resumeMusic, setAudioMode } from './session';

export const startRecording: StartRecording = async onProgress => {
  // The microphone would hear another app's music.
  await setAudioMode({
    allowsRecording: true,
    playsInSilentMode: true,
    interruptionMode: 'doNotMix',
  });
  // Each recorder has a file of its own.
  const recorder = new AudioModule.AudioRecorder(options());
  await pauseMusic();
  const release = () => {
    recorder.release();
    resumeMusic();
    // While it may record, an iPhone plays through the earpiece.
    setAudioMode({ playsInSilentMode: false, interruptionMode: 'mixWithOthers' }).catch(() => {});
  };
  try {
    await recorder.prepareToRecordAsync();
    recorder.record();
  } catch (error) {
    release();
    throw error;
  }
  const timer = setInterval(() => {
    const { durationMillis, metering } = recorder.getStatus();
    onProgress({ position: durationMillis, metering });
  }, PROGRESS_INTERVAL);

  return {
    async stop() {
      clearInterval(timer);
      try {
        const ended: unknown = await recorder.stop();
        // Of a file that Android couldn't end, it only leaves the address out.
        const isBroken = ended instanceof Object && !('url' in ended);
        if (isBroken || !recorder.uri) throw new Error('Nothing was recorded');
        return recorder.uri;
      } finally {
        release();
      }
    },
  };
};

/** AAC in MPEG-4 at 44,100 Hz. The native class takes the system's own options beside the rest. */
function options() {
  const { android, ios, ...common } = RecordingPresets.HIGH_QUALITY;
  const own = Platform.OS === 'ios' ? ios : android;
  return { ...common, ...own, numberOfChannels: 1, bitRate: BIT_RATE, isMeteringEnabled: true };
}

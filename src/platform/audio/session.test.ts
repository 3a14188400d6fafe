import * as audio from 'expo-audio';
import { Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { playRecording } from './playback';
import { startRecording } from './recorder';
import { holdSession } from './session';

/** It stands for both libraries. */
jest.mock('expo-audio', () => ({
  requestAudioFocus: jest.fn(async () => {}),
  abandonAudioFocus: jest.fn(async () => {}),
  setAudioModeAsync: jest.fn(async () => {}),
  createAudioPlayer: jest.fn(() => ({
    addListener: () => ({ remove() {} }),
    play: jest.fn(),
    pause() {},
    release: jest.fn(),
  })),
  requestRecordingPermissionsAsync: async () => ({ granted: true }),
  RecordingPresets: { HIGH_QUALITY: {} },
  AudioModule: {
    AudioRecorder: jest.fn(() => ({
      uri: 'recorded.m4a',
      prepareToRecordAsync: async () => {},
      record() {},
      stop: async () => {},
      release() {},
    })),
  },
}));

test('a recording that ends during a call changes nothing of its sound until the call is over', () => {
  const stop = playRecording('voice.m4a', () => {});
  const player = jest.mocked(audio.createAudioPlayer).mock.results[0]?.value;
  const letGo = holdSession();
  stop();
  expect(audio.createAudioPlayer).toHaveBeenCalledWith('voice.m4a', {
    keepAudioSessionActive: true,
  });
  expect(player.release).not.toHaveBeenCalled();
  expect(audio.setAudioModeAsync).toHaveBeenCalledTimes(1);

  letGo();
  expect(player.release).toHaveBeenCalled();
  expect(audio.setAudioModeAsync).toHaveBeenLastCalledWith({
    playsInSilentMode: false,
    interruptionMode: 'mixWithOthers',
  });
});

test('a recording plays once the silenced phone allows it, unless it was stopped by then', async () => {
  let allow = () => {};
  const mode = new Promise<void>(resolve => {
    allow = resolve;
  });
  jest.mocked(audio.setAudioModeAsync).mockReturnValueOnce(mode).mockReturnValueOnce(mode);
  const players = jest.mocked(audio.createAudioPlayer).mock.results;
  playRecording('voice.m4a', () => {});
  playRecording('other.m4a', () => {})();
  const [stopped, heard] = [players.at(-1)?.value, players.at(-2)?.value];
  expect(heard.play).not.toHaveBeenCalled();
  allow();
  await new Promise(resolve => setTimeout(resolve));
  expect(heard.play).toHaveBeenCalledTimes(1);
  expect(stopped.play).not.toHaveBeenCalled();
});

test('on Android the music of another app pauses for a recording, and goes on after it', () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  jest.mocked(audio.setAudioModeAsync).mockClear();
  playRecording('voice.m4a', () => {})();
  const modes = jest.mocked(audio.setAudioModeAsync).mock.calls.map(([mode]) => mode);
  expect(modes).toMatchObject([
    { interruptionMode: 'doNotMix' },
    { interruptionMode: 'mixWithOthers' },
  ]);
});

test('on Android the music of another app pauses while one records, also into a call', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  const recording = await startRecording(() => {});
  expect(InCallManager.requestAudioFocus).toHaveBeenCalledTimes(1);

  const letGo = holdSession();
  await recording.stop();
  expect(InCallManager.abandonAudioFocus).not.toHaveBeenCalled();
  letGo();
  expect(InCallManager.abandonAudioFocus).toHaveBeenCalledTimes(1);
});

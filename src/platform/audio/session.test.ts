import * as audio from 'expo-audio';
import { Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { playRecording } from './playback';
import { startRecording } from './recorder';
import { holdSession, lendSession } from './session';
import { sounds } from './sounds';

/** It stands for both libraries. */
jest.mock('expo-audio', () => ({
  requestAudioFocus: jest.fn(async () => {}),
  abandonAudioFocus: jest.fn(async () => {}),
  setAudioModeAsync: jest.fn(async () => {}),
  setIsAudioActiveAsync: jest.fn(async () => {}),
  createAudioPlayer: jest.fn(() => ({
    addListener: () => ({ remove() {} }),
    play: jest.fn(),
    pause() {},
    release: jest.fn(),
  })),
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

test('a recording that ends during a call changes nothing of its sound until the call is over', async () => {
  const stop = playRecording('voice.m4a', () => {});
  const player = jest.mocked(audio.createAudioPlayer).mock.results[0]?.value;
  const letGo = holdSession();
  stop();
  await new Promise(resolve => setTimeout(resolve));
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

test('on Android the music goes on after the last of several videos', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  const goesOn = jest.mocked(InCallManager.abandonAudioFocus).mockClear();
  const end = lendSession();
  end();
  const endNext = lendSession();
  await Promise.resolve();
  expect(goesOn).not.toHaveBeenCalled();
  endNext();
  await Promise.resolve();
  expect(goesOn).toHaveBeenCalledTimes(1);
});

test('a message that comes in sounds after a recording, not into it', async () => {
  const sound = sounds.load('ding.wav', () => {});
  const player = jest.mocked(audio.createAudioPlayer).mock.results.at(-1)?.value;
  const recording = await startRecording(() => {});
  sound.play(() => {});
  await new Promise(resolve => setTimeout(resolve));
  expect(player.play).not.toHaveBeenCalled();
  await recording.stop();
  sound.play(() => {});
  await new Promise(resolve => setTimeout(resolve));
  expect(player.play).toHaveBeenCalledTimes(1);
});

test('a recording whose file Android couldn’t end is not passed off as one', async () => {
  const recording = await startRecording(() => {});
  const recorder = jest.mocked(audio.AudioModule.AudioRecorder).mock.results.at(-1)?.value;
  recorder.stop = async () => ({ canRecord: false, isRecording: false, durationMillis: 3000 });
  await expect(recording.stop()).rejects.toThrow('Nothing was recorded');
});

const hearRecording = () => playRecording('voice.m4a', () => {})();
const watchVideos = () => {
  const end = lendSession();
  end();
  lendSession()();
};

test.each([
  ['android', 'a recording', hearRecording, ['doNotMix', 'mixWithOthers']],
  ['ios', 'a recording', hearRecording, ['doNotMix', 'begins', 'ends', 'mixWithOthers', 'begins']],
  ['ios', 'two videos', watchVideos, ['ends', 'mixWithOthers', 'begins']],
] as const)(
  'on %s the music of another app pauses for %s, and goes on after it',
  async (system, _, listen, orders) => {
    jest.replaceProperty(Platform, 'OS', system);
    const given: unknown[] = [];
    jest.mocked(audio.setAudioModeAsync).mockImplementation(async ({ interruptionMode }) => {
      given.push(interruptionMode);
    });
    jest.mocked(audio.setIsAudioActiveAsync).mockImplementation(async isActive => {
      given.push(isActive ? 'begins' : 'ends');
    });
    listen();
    await Promise.resolve();
    expect(given).toEqual(orders);
  },
);

test('a silenced iPhone is silent again after a video, and not before its end', async () => {
  const setMode = jest.mocked(audio.setAudioModeAsync).mockReset().mockResolvedValue();
  sounds.setCategory('Ambient');
  const sound = sounds.load('ding.wav', () => {});
  const takeBack = lendSession();
  for (const end of [() => {}, takeBack]) {
    end();
    sound.play(() => {});
    await new Promise(resolve => setTimeout(resolve));
  }
  expect(setMode).toHaveBeenCalledTimes(2);
  expect(setMode).toHaveBeenLastCalledWith(expect.objectContaining({ playsInSilentMode: false }));
});

test('on Android a short sound leaves the way of all sound alone', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  const setMode = jest.mocked(audio.setAudioModeAsync).mockClear();
  sounds.load('ding.wav', () => {}).play(() => {});
  await new Promise(resolve => setTimeout(resolve));
  expect(setMode).not.toHaveBeenCalled();
});

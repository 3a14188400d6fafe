import * as audio from 'expo-audio';
import { playRecording } from './playback';
import { holdSession } from './session';

jest.mock('expo-audio', () => ({
  setAudioModeAsync: jest.fn(async () => {}),
  createAudioPlayer: jest.fn(() => ({
    addListener: () => ({ remove() {} }),
    play() {},
    pause() {},
    remove: jest.fn(),
  })),
}));

test('a recording that ends during a call changes nothing of its sound until the call is over', () => {
  const stop = playRecording('voice.m4a', () => {});
  const player = jest.mocked(audio.createAudioPlayer).mock.results[0]?.value;
  const letGo = holdSession();
  stop();
  expect(audio.createAudioPlayer).toHaveBeenCalledWith('voice.m4a', {
    keepAudioSessionActive: true,
  });
  expect(player.remove).not.toHaveBeenCalled();
  expect(audio.setAudioModeAsync).toHaveBeenCalledTimes(1);

  letGo();
  expect(player.remove).toHaveBeenCalled();
  expect(audio.setAudioModeAsync).toHaveBeenLastCalledWith({ playsInSilentMode: false });
});

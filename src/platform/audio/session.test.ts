import * as audio from 'expo-audio';
import { playRecording } from './playback';
import { holdSession } from './session';

jest.mock('expo-audio', () => ({
  setAudioModeAsync: jest.fn(async () => {}),
  createAudioPlayer: jest.fn(() => ({
    addListener: () => ({ remove() {} }),
    play: jest.fn(),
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

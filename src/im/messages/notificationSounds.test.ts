import { useSettingsStore } from '../../core/device/settings';
import { sounds } from '../../platform/audio/sounds';
import type { SoundPlayer } from '../../platform/audio/sounds.types';
import { playSound } from './notificationSounds';

jest.mock('../../platform/audio/sounds', () => ({
  sounds: { setCategory: jest.fn(), load: jest.fn() },
}));

test('one sound at a time, and a file that failed is loaded again', () => {
  const players: jest.Mocked<SoundPlayer>[] = [];
  jest.mocked(sounds.load).mockImplementation(() => {
    const player = { play: jest.fn(), stop: jest.fn(), reset: jest.fn(), release: jest.fn() };
    players.push(player);
    return player;
  });
  playSound('cute');
  playSound('none');
  playSound('unknown');
  expect(players[0]?.stop).not.toHaveBeenCalled();
  playSound('crisp');
  expect(players[0]?.stop).toHaveBeenCalled();

  playSound('cute');
  expect(players).toHaveLength(2);
  jest.mocked(sounds.load).mock.calls[0]?.[1](new Error('broken'));
  playSound('cute');
  expect(players).toHaveLength(3);

  // The person has switched all of them off.
  useSettingsStore.setState({ soundEnabled: false });
  playSound('space');
  expect(players).toHaveLength(3);
});

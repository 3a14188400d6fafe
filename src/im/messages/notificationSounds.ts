import { useSettingsStore } from '../../core/device/settings';
import { sounds } from '../../platform/audio/sounds';
import type { SoundPlayer } from '../../platform/audio/sounds.types';

/** The keys are what the settings store. */
export const SOUND_THEMES = [
  { key: 'classic', label: '经典', file: require('../../assets/voice/classic.wav') },
  { key: 'crisp', label: '清脆', file: require('../../assets/voice/crisp.wav') },
  { key: 'space', label: '科幻', file: require('../../assets/voice/space.wav') },
  { key: 'forest', label: '自然', file: require('../../assets/voice/forest.wav') },
  { key: 'cafe', label: '柔和', file: require('../../assets/voice/cafe.wav') },
  { key: 'cute', label: '可爱', file: require('../../assets/voice/cute.wav') },
  { key: 'zen', label: '空灵', file: require('../../assets/voice/zen.wav') },
  { key: 'anime', label: '明快', file: require('../../assets/voice/anime.wav') },
  { key: 'none', label: '无', file: null },
];

const players = new Map<string, SoundPlayer>();
let playing: SoundPlayer | undefined;

// Under the music of other apps, and silent when the phone is.
sounds.setCategory('Ambient');

/** Cuts a sound short that is still playing. One that can't be played is silence. */
export function playSound(key: string): void {
  if (!useSettingsStore.getState().soundEnabled) return;
  const file = SOUND_THEMES.find(theme => theme.key === key)?.file;
  if (!file) return;
  playing?.stop();
  const player = players.get(key) ?? load(key, file);
  playing = player;
  player.reset();
  player.play(() => {
    if (playing === player) playing = undefined;
  });
}

function load(key: string, file: number): SoundPlayer {
  const player = sounds.load(file, error => {
    if (error) players.delete(key);
  });
  players.set(key, player);
  return player;
}

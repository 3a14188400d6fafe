/** For `jest.mock('…/platform/audio/pcm', …)`: a microphone and a player that a test works by hand. */
import type { OpenMicrophone, OpenPlayer } from '../../src/platform/audio/pcm.types';

export const sound = {
  /** Those that are on. */
  microphones: new Set<(frame: Uint8Array) => void>(),
  players: new Set<{ heard: Uint8Array[] }>(),
  /** A microphone opens only after this. */
  opening: Promise.resolve(),
};

export const openMicrophone: OpenMicrophone = async onFrame => {
  await sound.opening;
  sound.microphones.add(onFrame);
  return () => sound.microphones.delete(onFrame);
};

export const openPlayer: OpenPlayer = async () => {
  const player = { heard: [] as Uint8Array[] };
  sound.players.add(player);
  return {
    enqueue: frame => player.heard.push(frame),
    clear: () => player.heard.splice(0),
    setVolume() {},
    setLoudspeaker() {},
    close: () => sound.players.delete(player),
  };
};

import { Asset } from 'expo-asset';
import type { Sounds } from './sounds.types';

export const sounds: Sounds = {
  setCategory: () => {},
  load(file, done) {
    const audio = new Audio(typeof file === 'string' ? file : Asset.fromModule(file).uri);
    audio.oncanplaythrough = () => {
      audio.oncanplaythrough = null;
      done();
    };
    audio.onerror = () => done(new Error(audio.error?.message || 'sound could not be loaded'));
    audio.load();
    return {
      play(onEnd) {
        audio.onended = () => onEnd(true);
        // Refused until the person has touched the page.
        audio.play().catch(() => onEnd(false));
      },
      stop: () => audio.pause(),
      reset: () => {
        audio.currentTime = 0;
      },
      release: () => {
        audio.removeAttribute('src');
      },
    };
  },
  areUnwanted: () => false,
};

import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import type { Sounds } from './sounds.types';

export const sounds: Sounds = {
  setCategory: () => {
    setAudioModeAsync({ playsInSilentMode: false, interruptionMode: 'mixWithOthers' }).catch(
      () => {},
    );
  },
  load(file, done) {
    const player = createAudioPlayer(file);
    const loading = player.addListener('playbackStatusUpdate', status => {
      if (!status.isLoaded) return;
      loading.remove();
      done();
    });
    return {
      play(onEnd) {
        const playing = player.addListener('playbackStatusUpdate', status => {
          if (!status.didJustFinish) return;
          playing.remove();
          onEnd(true);
        });
        player.play();
      },
      stop: () => player.pause(),
      reset: () => {
        player.seekTo(0).catch(() => {});
      },
      release: () => player.remove(),
    };
  },
};

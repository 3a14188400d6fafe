import { createAudioPlayer } from 'expo-audio';
import { KEEPS_SESSION, removePlayer, setAudioMode } from './session';
import type { Sounds } from './sounds.types';

export const sounds: Sounds = {
  setCategory: () => {
    setAudioMode({ playsInSilentMode: false, interruptionMode: 'mixWithOthers' }).catch(() => {});
  },
  load(file, done) {
    const player = createAudioPlayer(file, KEEPS_SESSION);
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
      release: () => removePlayer(player),
    };
  },
};

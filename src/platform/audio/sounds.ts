import { createAudioPlayer } from 'expo-audio';
import { isRecording, KEEPS_SESSION, reclaimSession, removePlayer, setAudioMode } from './session';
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
    let isWanted = false;
    return {
      play(onEnd) {
        if (sounds.areUnwanted()) return;
        isWanted = true;
        const playing = player.addListener('playbackStatusUpdate', status => {
          if (!status.didJustFinish) return;
          playing.remove();
          onEnd(true);
        });
        void reclaimSession()
          .catch(() => {})
          .then(() => isWanted && player.play());
      },
      stop() {
        isWanted = false;
        player.pause();
      },
      reset: () => {
        player.seekTo(0).catch(() => {});
      },
      release: () => removePlayer(player),
    };
  },
  areUnwanted: isRecording,
};

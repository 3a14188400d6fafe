import { createAudioPlayer } from 'expo-audio';
import { keepAwake } from '../screen/keepAwake';
import type { PlayRecording } from './playback.types';
import { KEEPS_SESSION, removePlayer, setAudioMode } from './session';

export const playRecording: PlayRecording = (source, onEnd) => {
  // Whoever taps a recording wants to hear it, wherever the ring switch stands, and without another app's
  // music.
  const listen = (isListening: boolean) => {
    const interruptionMode = isListening ? 'doNotMix' : 'mixWithOthers';
    return setAudioMode({ playsInSilentMode: isListening, interruptionMode }).catch(() => {});
  };
  const isAllowed = listen(true);
  const player = createAudioPlayer(source, KEEPS_SESSION);
  // A phone whose screen goes off silences the app, perhaps half a minute after the tap.
  const letSleep = keepAwake(player.id);
  let hasBegun = false;
  let isOver = false;
  const stop = () => {
    if (isOver) return;
    isOver = true;
    letSleep();
    updates.remove();
    player.pause();
    // Taken away earlier, it would end an iPhone's session a moment later: in the midst of the next sound.
    void listen(false).then(() => removePlayer(player));
  };
  const updates = player.addListener('playbackStatusUpdate', status => {
    // A call, for one, pauses it.
    const isBrokenOff = hasBegun && !status.playing && !status.isBuffering;
    hasBegun ||= status.playing;
    if (!status.didJustFinish && !status.error && !isBrokenOff) return;
    stop();
    onEnd(status.error ?? undefined);
  });
  // Until the mode has changed, a silenced Android phone ignores the order to play.
  void isAllowed.then(() => isOver || player.play());
  return stop;
};

/**
 * The app has one audio session on an iPhone, and one way for its sound on Android. Whatever plays or
 * records a file would end the first and turn the other, so while live sound runs both belong to that.
 */
import { type AudioMode, type AudioPlayer, setAudioModeAsync } from 'expo-audio';

/** Of each player: else its end is that of the session. Taking one away ends it all the same. */
export const KEEPS_SESSION = { keepAudioSessionActive: true };

let liveSounds = 0;
let mode: Partial<AudioMode> = {};
const finished: AudioPlayer[] = [];

/** Takes effect at once, or when the live sound has ended. */
export async function setAudioMode(wanted: Partial<AudioMode>): Promise<void> {
  mode = wanted;
  if (liveSounds === 0) await setAudioModeAsync(mode);
}

/** Its own `remove` leaves the system's player to the engine, and Android lets an app have only so many. */
export function removePlayer(player: AudioPlayer): void {
  if (liveSounds === 0) player.release();
  else finished.push(player);
}

/** Live sound runs until the returned function is called. */
export function holdSession(): () => void {
  liveSounds += 1;
  return () => {
    liveSounds -= 1;
    if (liveSounds > 0) return;
    for (const player of finished.splice(0)) player.release();
    setAudioModeAsync(mode).catch(() => {});
  };
}

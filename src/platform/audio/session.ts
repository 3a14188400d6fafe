/**
 * The app has one audio session on an iPhone, and one way for its sound on Android. Whatever plays or
 * records a file would end the first and turn the other, so while live sound runs both belong to that.
 */
import { type AudioMode, type AudioPlayer, setAudioModeAsync } from 'expo-audio';

/** Of each player: else its end is that of the session. Taking one away ends it all the same. */
export const KEEPS_SESSION = { keepAudioSessionActive: true };

let liveSounds = 0;
let mode: Partial<AudioMode> = {};
const waiting: (() => void)[] = [];

/** Takes effect at once, or when the live sound has ended. */
export async function setAudioMode(wanted: Partial<AudioMode>): Promise<void> {
  mode = wanted;
  if (liveSounds === 0) await setAudioModeAsync(mode);
}

/** At once, or when the live sound has ended. */
export function whenQuiet(act: () => void): void {
  if (liveSounds === 0) act();
  else waiting.push(act);
}

/** Its own `remove` leaves the system's player to the engine, and Android lets an app have only so many. */
export const removePlayer = (player: AudioPlayer): void => whenQuiet(() => player.release());

/** Live sound runs until the returned function is called. */
export function holdSession(): () => void {
  liveSounds += 1;
  return () => {
    liveSounds -= 1;
    if (liveSounds > 0) return;
    for (const act of waiting.splice(0)) act();
    setAudioModeAsync(mode).catch(() => {});
  };
}

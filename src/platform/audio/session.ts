/**
 * The app has one audio session on an iPhone, and one way for its sound on Android. Whatever plays or
 * records a file would end the first and turn the other, so while live sound runs both belong to that.
 */
import {
  type AudioMode,
  type AudioPlayer,
  setAudioModeAsync,
  setIsAudioActiveAsync,
} from 'expo-audio';
import { Platform } from 'react-native';

/** Of each player: else its end is that of the session. Taking one away ends it all the same. */
export const KEEPS_SESSION = { keepAudioSessionActive: true };

let liveSounds = 0;
let mode: Partial<AudioMode> = {};
/** Another app's music has paused for it. */
let isAlone = false;
const waiting: (() => void)[] = [];

/** Takes effect at once, or when the live sound has ended. */
export async function setAudioMode(wanted: Partial<AudioMode>): Promise<void> {
  mode = wanted;
  if (liveSounds === 0) await applyMode();
}

/**
 * An iPhone pauses the music of another app when a session begins that wants to be alone, and lets it
 * go on only when that ends. The library carries out its orders one after the other.
 */
async function applyMode(): Promise<void> {
  const wasAlone = isAlone;
  isAlone = mode.interruptionMode === 'doNotMix';
  const beginsAnew = Platform.OS === 'ios' && isAlone !== wasAlone;
  if (beginsAnew && wasAlone) setIsAudioActiveAsync(false).catch(() => {});
  const applied = setAudioModeAsync(mode);
  if (beginsAnew) setIsAudioActiveAsync(true).catch(() => {});
  await applied;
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
    applyMode().catch(() => {});
  };
}

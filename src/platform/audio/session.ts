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
import InCallManager from 'react-native-incall-manager';

/** Of each player: else its end is that of the session. Taking one away ends it all the same. */
export const KEEPS_SESSION = { keepAudioSessionActive: true };

let liveSounds = 0;
let videos = 0;
let mode: Partial<AudioMode> = {};
/** Another app's music has paused for it. */
let isAlone = false;
const waiting: (() => void)[] = [];

const isFree = () => liveSounds === 0 && videos === 0;
const wantsToBeAlone = () => mode.interruptionMode === 'doNotMix';
export const isRecording = () => mode.allowsRecording === true;

/** Takes effect at once, or when the live sound or the video has ended. */
export async function setAudioMode(wanted: Partial<AudioMode>): Promise<void> {
  mode = wanted;
  if (isFree()) await applyMode();
}

/**
 * An iPhone pauses the music of another app when a session begins that wants to be alone, and lets it
 * go on only when that ends. The library carries out its orders one after the other.
 */
async function applyMode(): Promise<void> {
  const wasAlone = isAlone;
  isAlone = wantsToBeAlone();
  const beginsAnew = Platform.OS === 'ios' && isAlone !== wasAlone;
  if (beginsAnew && wasAlone) setIsAudioActiveAsync(false).catch(() => {});
  const applied = setAudioModeAsync(mode);
  if (beginsAnew) setIsAudioActiveAsync(true).catch(() => {});
  await applied;
}

/** At once, or when the live sound or the video has ended. */
function whenQuiet(act: () => void): void {
  if (isFree()) act();
  else waiting.push(act);
}

/** Of another app, on Android: a recording would hear it, and a video's player would end it for good. */
export async function pauseMusic(): Promise<void> {
  if (Platform.OS === 'android') await InCallManager.requestAudioFocus();
}

/** A call that has begun meanwhile would lose it too. */
export function resumeMusic(): void {
  if (Platform.OS === 'android') whenQuiet(() => void InCallManager.abandonAudioFocus());
}

/** Its own `remove` leaves the system's player to the engine, and Android lets an app have only so many. */
export const removePlayer = (player: AudioPlayer): void => whenQuiet(() => player.release());

function goOn(): void {
  for (const act of waiting.splice(0)) act();
  applyMode().catch(() => {});
}

/** Live sound runs until the returned function is called. */
export function holdSession(): () => void {
  liveSounds += 1;
  return () => {
    liveSounds -= 1;
    if (liveSounds === 0) goOn();
  };
}

/**
 * A video plays until the returned function is called. Its player sets up an iPhone's session itself, to
 * be alone, and doesn't end it.
 */
export function lendSession(): () => void {
  videos += 1;
  isAlone ||= Platform.OS === 'ios';
  return () => {
    videos -= 1;
    // The next video may begin in the same moment.
    queueMicrotask(() => {
      if (videos === 0) resumeMusic();
      if (isFree() && isAlone !== wantsToBeAlone()) goOn();
    });
  };
}

/**
 * Before a short sound: the last video has left the session so that a silenced iPhone would play it. On an
 * older Android the same order turns every call to the loudspeaker, the phone's own too.
 */
export async function reclaimSession(): Promise<void> {
  if (Platform.OS === 'ios' && !isAlone) await setAudioMode(mode);
}

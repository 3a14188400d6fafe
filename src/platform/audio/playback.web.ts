import { withAddress } from '../media/blobs.web';
import type { PlayRecording } from './playback.types';

export const playRecording: PlayRecording = (source, onEnd) => {
  const audio = new Audio();
  let isStopped = false;
  const play = (address: string) =>
    new Promise<void>((resolve, reject) => {
      if (isStopped) return resolve();
      // The end is a pause too.
      audio.onpause = () => resolve();
      audio.onerror = () => reject(new Error(audio.error?.message));
      audio.src = address;
      audio.play().catch(reject);
    });
  const end = (error?: unknown) => {
    audio.removeAttribute('src');
    if (!isStopped) onEnd(error);
  };
  (/^https?:/i.test(source) ? play(source) : withAddress(source, play)).then(() => end(), end);
  return () => {
    isStopped = true;
    audio.pause();
  };
};

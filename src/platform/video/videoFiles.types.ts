import type { PictureFile } from '../media/pictures.types';

/** How long a video may take to say something of itself, in milliseconds. */
export const PROBE_TIMEOUT = 3000;

/** Videos in `files`, looked into without being shown. What can't be played in time rejects. */
export interface VideoFiles {
  /** Seconds. */
  durationOf(path: string): Promise<number>;
  /** Writes a new JPEG into the cache directory. */
  frameAt(path: string, options: { seconds: number; maxSide: number }): Promise<PictureFile>;
}

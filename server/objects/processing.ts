/** The small pictures that the store makes of an object when its address asks for one. */
import { createCrew } from '../beside/crew';
import { ffmpeg } from '../beside/ffmpeg';
import type { Fit } from './shrink';

type Jpeg = Uint8Array<ArrayBuffer>;

const LARGEST_SIDE = 4096;
/** Told to read anything, ffmpeg would follow a playlist in disguise to other files. */
const CONTAINERS = 'mov,matroska,avi,flv,asf,bmp_pipe';

const beside = createCrew<typeof import('./shrink')>(require.resolve('./shrink'));

/** A JPEG; undefined when the query is unknown, or the file is not what it takes it for. */
export async function processed(file: string, query: string): Promise<Jpeg | undefined> {
  const number = (name: string) => Number(new RegExp(`,${name}_(\\d{1,9})`).exec(query)?.[1] ?? 0);
  const side = (name: string) => Math.min(number(name) || LARGEST_SIDE, LARGEST_SIDE);
  const fit = { width: side('w'), height: side('h'), quality: Math.min(number('q') || 75, 100) };

  if (query.startsWith('image/resize,')) {
    const small = await shrink(file, fit);
    // Sharp reads no BMP.
    return small ?? shrink(await frameOf(file, 0), fit);
  }
  if (query.startsWith('video/snapshot,')) {
    // A clip may end before the moment that is asked for.
    return shrink((await frameOf(file, number('t'))) ?? (await frameOf(file, 0)), fit);
  }
  return undefined;
}

/** Of a video, in whole seconds; undefined when the file doesn't tell. */
export async function durationOf(file: string): Promise<number | undefined> {
  // Without an output it describes the input, and then complains.
  const { words } = await ffmpeg(['-format_whitelist', CONTAINERS, '-i', file]);
  const parts = /Duration: (\d+:\d+:[\d.]+)/.exec(words)?.[1]?.split(':');
  return parts && Math.ceil(parts.reduce((seconds, part) => seconds * 60 + Number(part), 0));
}

async function shrink(picture: string | Buffer | undefined, fit: Fit): Promise<Jpeg | undefined> {
  const bytes = picture && (await beside('shrink', picture, fit).catch(() => undefined));
  return bytes ? new Uint8Array(bytes) : undefined;
}

async function frameOf(file: string, milliseconds: number): Promise<Buffer | undefined> {
  const input = ['-format_whitelist', CONTAINERS, '-ss', String(milliseconds / 1000), '-i', file];
  const form = ['-frames:v', '1', '-q:v', '2', '-f', 'mjpeg', '-'];
  const { output } = await ffmpeg(['-v', 'error', ...input, ...form]);
  return output?.length ? output : undefined;
}

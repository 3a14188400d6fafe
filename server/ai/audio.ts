/** Between sound files and samples: 16 bits, one channel. */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ffmpeg } from '../beside/ffmpeg';

export const SAMPLE_RATE = 16_000;
const MAX_SECONDS = 300;
const RAW = `-f s16le -ac 1 -ar ${SAMPLE_RATE}`;

/** Rejects what is no recording. */
export async function decode(file: Uint8Array): Promise<Int16Array> {
  // A playlist in disguise would make it read other files.
  const input = '-format_whitelist mov,wav,aac,mp3,ogg,matroska';
  const bytes = await convert(file, input, `-t ${MAX_SECONDS} ${RAW}`);
  return new Int16Array(bytes.buffer, 0, bytes.length >> 1);
}

export const encodeMp3 = ({ buffer, byteOffset, byteLength }: Int16Array) =>
  convert(new Uint8Array(buffer, byteOffset, byteLength), RAW, '-f mp3');

/** Through a file, since the index of an MPEG-4 recording stands at its end. */
async function convert(bytes: Uint8Array, input: string, output: string) {
  const directory = await mkdtemp(join(tmpdir(), 'sound-'));
  try {
    const file = join(directory, 'input');
    await writeFile(file, bytes);
    const form = output.split(' ');
    const result = await ffmpeg(['-v', 'error', ...input.split(' '), '-i', file, ...form, '-']);
    if (!result.output) throw new Error(result.words);
    return new Uint8Array(result.output);
  } finally {
    await rm(directory, { recursive: true });
  }
}

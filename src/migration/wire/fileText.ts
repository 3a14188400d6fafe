/** A file travels as Base64 text, in chunks. */
import { files } from '../../platform/storage/files';

/** They give 65,536 characters, without padding. */
export const CHUNK_BYTES = 49_152;
/** What is read or written at once: each call to the disk costs as much as many chunks do. */
export const SLICE_BYTES = 20 * CHUNK_BYTES;

/** No target takes a longer one. */
export const LONGEST_TEXT = 52_428_800;
export const isTooLarge = (size: number) => size > (LONGEST_TEXT / 4) * 3;

/** Holds two slices at most: the next is read while the chunks of one are taken. */
export async function forEachChunk(
  path: string,
  size: number,
  take: (text: string) => void | Promise<void>,
): Promise<void> {
  const read = async (offset: number) => {
    const length = Math.min(SLICE_BYTES, size - offset);
    if (length <= 0) return undefined;
    const slice = await files.readSlice(path, offset, length);
    if (slice.length !== length) throw new Error('The file has become shorter');
    return slice;
  };
  const give = async (slice: Uint8Array) => {
    for (let at = 0; at < slice.length; at += CHUNK_BYTES) {
      await take(toBase64(slice.subarray(at, at + CHUNK_BYTES)));
    }
  };
  let slice = await read(0);
  for (let next = SLICE_BYTES; slice; next += SLICE_BYTES) {
    [slice] = await Promise.all([read(next), give(slice)]);
  }
}

/** Browsers do both by themselves, many times as fast; phones don't yet. */
function toBase64(bytes: Uint8Array): string {
  if ('toBase64' in bytes && typeof bytes.toBase64 === 'function') return bytes.toBase64();
  let binary = '';
  // A call takes only so many arguments.
  for (let at = 0; at < bytes.length; at += 8192) {
    binary += Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + 8192));
  }
  return btoa(binary);
}

/** Throws for what is no Base64. */
export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const decode: unknown = Reflect.get(Uint8Array, 'fromBase64');
  if (typeof decode === 'function') return decode(text);
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = binary.charCodeAt(at);
  return bytes;
}

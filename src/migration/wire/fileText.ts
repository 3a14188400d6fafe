/** A file travels as Base64 text, in chunks. Its checksum covers that text, not the bytes. */
import { files } from '../../platform/storage/files';

/** They give 65,536 characters, without padding. */
export const CHUNK_BYTES = 49_152;
const SLICE_BYTES = 20 * CHUNK_BYTES;

/** No target takes a longer one. */
export const LONGEST_TEXT = 52_428_800;
export const isTooLarge = (size: number) => size > (LONGEST_TEXT / 4) * 3;

/** Never holds more than a slice of the file, and lets others run between two slices. */
export async function forEachChunk(
  path: string,
  size: number,
  take: (text: string) => void | Promise<void>,
): Promise<void> {
  for (let offset = 0; offset < size; offset += SLICE_BYTES) {
    const length = Math.min(SLICE_BYTES, size - offset);
    const slice = await files.readSlice(path, offset, length);
    if (slice.length !== length) throw new Error('The file has become shorter');
    for (let at = 0; at < length; at += CHUNK_BYTES) {
      await take(toBase64(slice.subarray(at, at + CHUNK_BYTES)));
    }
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

const CRC_TABLE = Int32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte;
  for (let bit = 0; bit < 8; bit += 1) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1;
  return crc;
});
const encoder = new TextEncoder();

/** The CRC-32 of zlib. For a text in pieces, pass the hash of those before. */
export function computeFileHash(text: string, before = '0'): string {
  const bytes = encoder.encode(text);
  let crc = ~Number.parseInt(before, 16);
  for (let at = 0; at < bytes.length; at += 1) {
    crc = (CRC_TABLE[(crc ^ (bytes[at] ?? 0)) & 0xff] ?? 0) ^ (crc >>> 8);
  }
  return (~crc >>> 0).toString(16).padStart(8, '0');
}

export const EMPTY_HASH = computeFileHash('');

export const verifyFileHash = (text: string, expected: string) =>
  computeFileHash(text) === expected;

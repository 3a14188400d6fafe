/** A file's checksum: the CRC-32 of zlib, over its Base64 text and not over its bytes. */

const STRIDE = 8;

/** Row n, of 256 entries: what a byte comes to when n more follow it. */
const TABLE = new Int32Array(STRIDE * 256);
const entry = (row: number, byte: number) => TABLE[(row << 8) | (byte & 0xff)] ?? 0;
for (let row = 0; row < STRIDE; row += 1) {
  for (let byte = 0; byte < 256; byte += 1) {
    let crc = row === 0 ? byte : entry(row - 1, byte);
    for (let bit = 0; bit < 8; bit += 1) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1;
    TABLE[(row << 8) | byte] = crc;
  }
}

const encoder = new TextEncoder();

/** For a text in pieces, pass the hash of those before. */
export function computeFileHash(text: string, before = '0'): string {
  const bytes = encoder.encode(text);
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  let crc = ~Number.parseInt(before, 16);
  let at = 0;
  // Byte by byte, each step would wait for the one before.
  for (const last = bytes.length - STRIDE; at <= last; at += STRIDE) {
    crc = fourBytes(crc ^ view.getInt32(at, true), 4) ^ fourBytes(view.getInt32(at + 4, true), 0);
  }
  for (; at < bytes.length; at += 1) crc = entry(0, crc ^ view.getUint8(at)) ^ (crc >>> 8);
  return (~crc >>> 0).toString(16).padStart(8, '0');
}

const fourBytes = (word: number, following: number) =>
  entry(following + 3, word) ^
  entry(following + 2, word >>> 8) ^
  entry(following + 1, word >>> 16) ^
  entry(following, word >>> 24);

export const EMPTY_HASH = computeFileHash('');

export const verifyFileHash = (text: string, expected: string) =>
  computeFileHash(text) === expected;

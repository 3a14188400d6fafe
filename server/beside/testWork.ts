/** Work of every size, for tests. */

export async function runFor(milliseconds: number) {
  const end = Date.now() + milliseconds;
  while (Date.now() < end);
  return milliseconds;
}

/** Outside of the heap, as archives are. */
export async function unpack(bytes: number) {
  const parts: Buffer[] = [];
  for (let size = 0; size < bytes; size += 2 ** 24) parts.push(Buffer.alloc(2 ** 24, 1));
  return parts.length;
}

export async function fail(reason: string) {
  throw new Error(reason);
}

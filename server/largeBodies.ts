/**
 * A body that may be large waits on the disk until it is whole. In memory, a few that arrive slowly
 * would take all of it.
 */
import { randomUUID } from 'node:crypto';
import { createWriteStream, openAsBlob } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { createTurns } from './beside/turns';

/** Reading one takes several times its size. */
const inTurn = createTurns(1);

/** Rejects with what `refuse` throws as soon as more has come than `most` bytes. */
export async function whenWhole<Result>(
  request: Request,
  { most, refuse }: { most: number; refuse(): never },
  read: (whole: Blob) => Promise<Result>,
): Promise<Result> {
  async function* counted(parts: AsyncIterable<Uint8Array>) {
    let size = 0;
    for await (const part of parts) {
      size += part.length;
      if (size > most) refuse();
      yield part;
    }
  }

  const file = join(tmpdir(), `body-${randomUUID()}`);
  try {
    const body = Readable.fromWeb((request.body ?? new Blob().stream()) as ReadableStream);
    await pipeline(body, counted, createWriteStream(file));
    return await inTurn(async () => read(await openAsBlob(file)));
  } finally {
    await rm(file, { force: true });
  }
}

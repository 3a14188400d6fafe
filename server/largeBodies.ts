/**
 * A body that may be large waits on the disk until it is whole. In memory, a few that arrive slowly
 * would take all of it.
 */
import { randomUUID } from 'node:crypto';
import type { EventEmitter } from 'node:events';
import { createWriteStream, openAsBlob } from 'node:fs';
import { readdir, rm, stat } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { HOUR } from '../src/core/time/durations';
import { createTurns } from './beside/turns';

/** Reading one takes several times its size. */
const inTurn = createTurns(1);

interface Terms {
  /** Bytes. */
  most: number;
  /** Throws; called as soon as more has come. */
  refuse(): never;
  /** Until it closes, what was read may still refer to the body: files stay on the disk. */
  reply: EventEmitter;
}

const NAME = /^body-[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/;

/** What a service that has crashed left behind. Other running ones keep theirs in the same folder. */
export async function removeOldBodies(): Promise<void> {
  for (const name of await readdir(tmpdir())) {
    if (!NAME.test(name)) continue;
    const file = join(tmpdir(), name);
    const { mtimeMs } = await stat(file).catch(() => ({ mtimeMs: Date.now() }));
    // Another user's stays.
    if (Date.now() - mtimeMs > HOUR) await rm(file, { force: true }).catch(() => {});
  }
}

export async function whenWhole<Result>(
  request: Request,
  { most, refuse, reply }: Terms,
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
  const remove = () => rm(file, { force: true }).catch(() => {});
  reply.once('close', remove);
  try {
    const body = Readable.fromWeb((request.body ?? new Blob().stream()) as ReadableStream);
    await pipeline(body, counted, createWriteStream(file));
    return await inTurn(async () => read(await openAsBlob(file)));
  } catch (error) {
    // The sender may have gone before the file was there.
    await remove();
    throw error;
  }
}

import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { Readable } from 'node:stream';
import type { Context } from '../context';
import { storageError } from './errors';
import { objectsOf } from './objects';
import { processed } from './processing';

/** Any other type might be taken for a page or a script of the app's own origin. */
const HARMLESS_TYPE =
  /^(image\/(png|jpeg|gif|webp)|(audio|video)\/\w+|application\/pdf|text\/plain)$/;

const FOR_EVER = { 'Cache-Control': 'max-age=31536000, immutable' };

/** Answers the GET of an object: all of it, a range, or a picture that is made of it. */
export async function serveObject(
  context: Context,
  key: string,
  { range, process }: { range: string | undefined; process: string | undefined },
): Promise<Response> {
  const objects = objectsOf(context);
  const object = objects.get(key);
  if (!object) return storageError('NoSuchKey');
  const file = objects.fileOf(key);
  // After a crash the disk can hold less: a browser that waits for the rest soon asks nothing more.
  const kept = await stat(file).catch(() => undefined);
  if (kept?.size !== object.size) return storageError('NoSuchKey');

  if (process) {
    const picture = await objects.derived(key, process, it => processed(it, process));
    if (!picture) return storageError('BadRequest');
    return new Response(picture, { headers: { 'Content-Type': 'image/jpeg', ...FOR_EVER } });
  }

  const { size, contentType } = object;
  const part = readRange(range, size);
  if (part && part.start > part.end) return storageError('InvalidRange');
  const bytes = createReadStream(file, { ...part, highWaterMark: 1024 * 1024 });
  return new Response(Readable.toWeb(bytes) as ReadableStream, {
    status: part ? 206 : 200,
    headers: {
      ...(HARMLESS_TYPE.test(contentType)
        ? { 'Content-Type': contentType }
        : { 'Content-Type': 'application/octet-stream', 'Content-Disposition': 'attachment' }),
      'Content-Length': String(part ? part.end - part.start + 1 : size),
      ...(part && { 'Content-Range': `bytes ${part.start}-${part.end}/${size}` }),
      'Accept-Ranges': 'bytes',
      ...FOR_EVER,
    },
  });
}

/** Undefined for what is not one range: then everything is sent. */
function readRange(header: string | undefined, size: number) {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (from) return { start: Number(from), end: Math.min(to ? Number(to) : size, size - 1) };
  return to ? { start: Math.max(0, size - Number(to)), end: size - 1 } : undefined;
}

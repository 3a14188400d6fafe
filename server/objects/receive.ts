import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { rename, rm } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { finished, pipeline } from 'node:stream/promises';
import { LARGEST_OBJECT } from '../../src/media/upload/limits';
import type { Context } from '../context';
import type { Credentials } from './credentials';
import { storageError } from './errors';
import { isKey, objectsOf } from './objects';

/** Answers the PUT of an object. One whose bytes don't all arrive does not exist. */
export async function receiveObject(
  context: Context,
  credentials: Credentials,
  key: string,
  request: IncomingMessage,
): Promise<Response> {
  const objects = objectsOf(context);
  const header = (name: string) => request.headers[name.toLowerCase()]?.toString();
  const size = Number(header('Content-Length'));
  if (Number.isNaN(size)) return storageError('MissingContentLength');
  if (size > LARGEST_OBJECT) return storageError('EntityTooLarge');

  const signer = isKey(key) ? credentials.signerOf(key, header) : 'InvalidObjectName';
  if (typeof signer === 'string') {
    // A sender that is cut off sees a broken network, not the reason.
    await finished(request.resume());
    return storageError(signer);
  }

  const part = `${objects.fileOf(key)}.${randomUUID()}`;
  try {
    await pipeline(request, createWriteStream(part, { highWaterMark: 4 * 1024 * 1024 }));
    // Everybody gets credentials, and knows the keys of what was sent to them.
    if (objects.get(key)) return storageError('FileAlreadyExists');
    await rename(part, objects.fileOf(key));
    const contentType = header('Content-Type') ?? '';
    objects.record({ id: key, contentType, size, owner: signer.accountId });
    return new Response(null, { status: 200 });
  } finally {
    await rm(part, { force: true });
  }
}

import { randomUUID } from 'node:crypto';
import { createWriteStream, readdirSync, rmSync } from 'node:fs';
import { rename, rm } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { finished, pipeline } from 'node:stream/promises';
import { LARGEST_OBJECT } from '../../src/media/upload/limits';
import type { Context } from '../context';
import type { Credentials } from './credentials';
import { storageError } from './errors';
import { isKey, objectsOf } from './objects';

/** The end of a file's name while it arrives. No key ends so. */
const PART = /\.[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/;

/** At the start: of what was arriving when the service ended, the rest will never come. */
export function removeParts({ directory }: Context): void {
  const folder = directory('objects');
  for (const name of readdirSync(folder)) if (PART.test(name)) rmSync(join(folder, name));
}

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

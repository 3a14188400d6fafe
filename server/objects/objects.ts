/** The stored objects: their bytes on disk, their content types in the database. */
import { randomBytes } from 'node:crypto';
import { writeFileSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';
import { extensionOf, storedTypeOf } from '../../src/media/upload/mimeTypes';
import { personServed, workFor } from '../beside/turns';
import { shared } from '../feature';
import { collection } from '../records/collection';

export const OBJECTS_PATH = '/objects/';

/** Nothing else is ever made into the name of a file. */
export const isKey = (key: string) =>
  /^(chat\/)?\d{4}-\d\d-\d\d\/[0-9a-f]{32}(\.[a-z0-9]{1,16})?$/.test(key);

interface StoredObject {
  /** Its key. */
  id: string;
  contentType: string;
  size: number;
  /** The person who has sent it. Older records don't tell. */
  owner?: string | undefined;
}

export const objectsOf = shared(context => {
  const records = collection<StoredObject>(context.database, 'objects');
  const underWay = new Map<string, Promise<unknown>>();
  const fileOf = (key: string) => join(context.directory('objects'), key.replaceAll('/', '_'));

  function keyAt(url: string): string | undefined {
    const path = URL.parse(url)?.pathname ?? '';
    const key = path.startsWith(OBJECTS_PATH) ? path.slice(OBJECTS_PATH.length) : '';
    return records.get(key)?.id;
  }
  function newKey(name: string): string {
    const day = new Date(context.now()).toISOString().slice(0, 10);
    return `${day}/${randomBytes(16).toString('hex')}${extensionOf(name)}`;
  }
  function recorded(key: string, size: number): string {
    const contentType = storedTypeOf(extensionOf(key));
    records.put({ id: key, contentType, size, owner: personServed() });
    return context.address + OBJECTS_PATH + key;
  }

  return {
    get: records.get,
    record: records.put,
    fileOf,

    keyAt,

    /** The file behind an address of this store, under whichever host; nothing is ever fetched. */
    fileAt(url: string): string | undefined {
      const key = keyAt(url);
      return key && fileOf(key);
    },

    /**
     * What anybody may have made of an object: once for all who ask at the same time. All that is
     * made of one person's objects has a line of its own: who asks is not known.
     */
    derived<Result>(
      key: string,
      form: string,
      make: (file: string) => Promise<Result>,
    ): Promise<Result> {
      const line = `objects of ${records.get(key)?.owner ?? key}`;
      const name = `${key} ${form}`;
      const known = underWay.get(name) as Promise<Result> | undefined;
      if (known) return known;
      const making = workFor(line, () => make(fileOf(key))).finally(() => underWay.delete(name));
      underWay.set(name, making);
      return making;
    },

    /** Stores what the service made itself, and gives its address. `name` gives the extension. */
    put(bytes: Uint8Array, name: string): string {
      const key = newKey(name);
      writeFileSync(fileOf(key), bytes);
      return recorded(key, bytes.length);
    },

    /** The same for what somebody has sent: however large it is, nobody waits for it. */
    async take(file: Blob, name: string): Promise<string> {
      const key = newKey(name);
      await writeFile(fileOf(key), Readable.fromWeb(file.stream() as ReadableStream));
      return recorded(key, file.size);
    },
  };
});

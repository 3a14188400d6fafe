/** A large file on its way up and down. Runs in a page of the app's address; times are milliseconds. */
import type { StsToken } from '../src/im/commonApi';
import { buildObjectKey, putObjectToOss, signedHeaders } from '../src/media/upload/objectStorage';
import { files, saveBlob } from '../src/platform/storage/files.web';
import { FileCacheType } from '../src/storage';
import { fileCacheManager } from '../src/storage/fileCache/fileCacheManager';
import { timeOf } from './measure';

const FILE = { uri: `${files.cacheDirectory}/large.zip`, name: 'large.zip', type: '' };
let bytes = new Blob();

export async function prepare(size: number): Promise<void> {
  bytes = new Blob([new Uint8Array(size).map((_, at) => at * 31)]);
  await saveBlob(FILE.uri, bytes);
  await fileCacheManager.init();
}

/** From the disk to the storage, and from there into the cache. */
export const throughTheApp = (token: StsToken) =>
  timeOf(async () => {
    const { key, contentType } = buildObjectKey(FILE, true);
    const url = await putObjectToOss(token, key, FILE, contentType, () => {});
    await fileCacheManager.downloadFile(url, FileCacheType.FILE, FILE.name);
  });

/** From memory to the storage, and from there into a file. */
export const bare = (token: StsToken) =>
  timeOf(async () => {
    const { key, contentType } = buildObjectKey(FILE, true);
    const headers = signedHeaders(token, key, contentType, new Date());
    await fetch(token.urlPrefix + key, { method: 'PUT', headers, body: bytes });
    const file = await (await navigator.storage.getDirectory()).getFileHandle('bare', {
      create: true,
    });
    await (await fetch(token.urlPrefix + key)).body?.pipeTo(await file.createWritable());
  });

import { files } from '../../platform/storage/files';
import { PART_EXTENSION } from '../../platform/storage/paths';
import { uuid } from '../../platform/system/crypto';
import { hashedPathOf, namedPathsOf, STAGING_DIRECTORY, withExtension } from './cacheTree';
import { FileCacheType } from './fileCacheDAO';

export interface Wanted {
  url: string;
  kind: FileCacheType;
  fileName?: string;
}

/** Fetches a file into the tree. It gets its name only when it is whole; a failure leaves nothing. */
export async function storeDownload(
  { url, kind, fileName }: Wanted,
  onProgress: (fraction: number) => void,
): Promise<{ path: string; size: number }> {
  const part = `${STAGING_DIRECTORY}/${uuid()}${PART_EXTENSION}`;
  try {
    await files.download(url, part, {
      headers: { 'User-Agent': 'VeyApp-Mobile' },
      onProgress: (received, total) => {
        if (total > 0) onProgress(received / total);
      },
    });
    const { size } = await files.stat(part);
    if (size === 0) throw new Error('Downloaded file is empty');
    if (kind !== FileCacheType.FILE && (await isWebPage(part))) {
      throw new Error('Downloaded file is a web page');
    }
    if (fileName) {
      return { path: await moveToFreeName(part, withExtension(fileName, url), kind), size };
    }
    const path = hashedPathOf(url, kind);
    await files.move(part, path);
    return { path, size };
  } catch (error) {
    await files.remove(part);
    throw error;
  }
}

/** A hotel's Wi-Fi answers every address with its own page, which would be the picture for good. */
async function isWebPage(path: string): Promise<boolean> {
  const start = String.fromCharCode(...(await files.readSlice(path, 0, 256)));
  return /^(\xEF\xBB\xBF)?\s*<(!doctype html|html|head|script)\b/i.test(start);
}

/** Names that a download is looking at or moving to: two "report.pdf" may end in the same moment. */
const claimed = new Set<string>();

async function moveToFreeName(part: string, name: string, kind: FileCacheType): Promise<string> {
  const candidates = namedPathsOf(name, kind, new Date());
  for (;;) {
    const { value: path } = candidates.next();
    if (claimed.has(path)) continue;
    claimed.add(path);
    try {
      if (await files.exists(path)) continue;
      await files.move(part, path);
      return path;
    } finally {
      claimed.delete(path);
    }
  }
}

/** Keeps the cache within its limits. */

import { logDebug, logError, logWarn } from '../../core/log';
import { DAY, HOUR } from '../../core/time/durations';
import { loggableUrl } from '../../core/webAddress';
import { files } from '../../platform/storage/files';
import type { FileCacheRecord } from '../database/schema';
import { isOwnFile, STAGING_DIRECTORY } from './cacheTree';
import { FileCacheType, fileCacheDAO } from './fileCacheDAO';

const MEBIBYTE = 1024 * 1024;
export const SIZE_LIMIT = 500 * MEBIBYTE;
const SIZE_AFTER_CLEAN_UP = 400 * MEBIBYTE;

const LONGEST_IDLE = 30 * DAY;
/** Of a chat's files the server has none as old as that: these copies are the last. */
const LAST_COPIES = [FileCacheType.FILE, FileCacheType.VIDEO];
const RECORD_OUTLIVES_FILE = 60 * DAY;
/** What was just fetched is about to be opened, however large it is. */
const IN_USE = HOUR;
const ROWS_PER_STEP = 100;

/** Evicts what lay unused for a month, then the least recently used while there is too much. */
export async function cleanUp(onEvicted: (url: string) => void): Promise<void> {
  async function evict({ url, local_path, thumb_path }: FileCacheRecord): Promise<void> {
    try {
      for (const path of [local_path, thumb_path]) {
        if (path && isOwnFile(path)) await files.remove(path);
      }
      await fileCacheDAO.markCacheExpired(url);
      onEvicted(url);
    } catch (error) {
      logError(`[FileCacheManager] Delete file error: ${loggableUrl(url)}`, error);
    }
  }

  const now = Date.now();
  const idle = await fileCacheDAO.getOldFiles(now - LONGEST_IDLE, ROWS_PER_STEP, LAST_COPIES);
  for (const row of idle) await evict(row);
  let size = await fileCacheDAO.getTotalCacheSize();
  if (size > SIZE_LIMIT) {
    for (const row of await fileCacheDAO.getOldFiles(now - IN_USE, ROWS_PER_STEP)) {
      if (size <= SIZE_AFTER_CLEAN_UP) break;
      await evict(row);
      size -= row.file_size ?? 0;
    }
  }
  await fileCacheDAO.deleteExpiredRecords(now - RECORD_OUTLIVES_FILE);
  logDebug('[FileCacheManager] Cleanup completed');
}

/** What was half written when the app ended, or made for one use. Newer files may still be in use. */
export async function removeLeftovers(): Promise<void> {
  const before = Date.now() - DAY;
  for (const directory of [STAGING_DIRECTORY, files.temporaryDirectory]) {
    await files.makeDirectory(directory);
    for (const name of await files.list(directory)) {
      const path = `${directory}/${name}`;
      const found = await files.stat(path).catch(() => null);
      if (!found || found.modifiedAt >= before) continue;
      await files.remove(path).catch(error => logWarn('[FileCacheManager] Leftover stays:', error));
    }
  }
}

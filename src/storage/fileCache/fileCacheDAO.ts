/** Which remote files lie on this device, and where. Limits and ages are the caller's business. */
import { currentPath } from '../../platform/storage/currentPath';
import type { SqlValue } from '../../platform/storage/database.types';
import { columnsOf, type FileCacheRecord, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';

export enum FileCacheType {
  IMAGE = 0,
  VOICE = 1,
  VIDEO = 2,
  FILE = 3,
  AVATAR = 4,
}

export enum DownloadStatus {
  PENDING = 0,
  DOWNLOADING = 1,
  COMPLETED = 2,
  FAILED = 3,
  /** The file was evicted; its record stays, so that a screen can say so. */
  CACHE_EXPIRED = 4,
}

export type NewFileCacheRecord = Pick<FileCacheRecord, 'url' | 'file_type'> &
  Partial<Omit<FileCacheRecord, 'id'>>;

async function read(conditions: string, args: SqlValue[]): Promise<FileCacheRecord[]> {
  const rows = await database().all<FileCacheRecord>(
    `SELECT ${columnsOf(TABLES.FILE_CACHE)} FROM file_cache ${conditions}`,
    args,
  );
  return rows.map(({ local_path, thumb_path, ...row }) => ({
    ...row,
    local_path: local_path && currentPath(local_path),
    thumb_path: thumb_path && currentPath(thumb_path),
  }));
}

export const fileCacheDAO = {
  /** Replaces the whole record of the address. Resolves to the new id. */
  async insert(record: NewFileCacheRecord): Promise<number> {
    const now = Date.now();
    const { lastInsertRowId } = await database().run(
      `INSERT OR REPLACE INTO file_cache
         (url, local_path, thumb_path, file_type, file_size, download_status,
          created_at, last_accessed, extra)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      [
        record.url,
        record.local_path || null,
        record.thumb_path || null,
        record.file_type,
        record.file_size ?? 0,
        record.download_status ?? DownloadStatus.PENDING,
        record.created_at ?? now,
        record.last_accessed ?? now,
        record.extra || null,
      ],
    );
    return lastInsertRowId;
  },

  getByUrl: async (url: string): Promise<FileCacheRecord | null> =>
    (await read('WHERE url = ?', [url]))[0] ?? null,

  updateLocalPath: (url: string, localPath: string, fileSize = 0) =>
    update(
      url,
      'local_path = ?, file_size = ?, download_status = ?',
      localPath,
      fileSize,
      DownloadStatus.COMPLETED,
    ),

  updateThumbPath: (url: string, thumbPath: string) => update(url, 'thumb_path = ?', thumbPath),

  updateDownloadStatus: (url: string, status: DownloadStatus) =>
    update(url, 'download_status = ?', status),

  updateLastAccessed: (url: string) =>
    execute('UPDATE file_cache SET last_accessed = ? WHERE url = ?', Date.now(), url),

  markCacheExpired: (url: string) =>
    update(
      url,
      'local_path = NULL, thumb_path = NULL, download_status = ?',
      DownloadStatus.CACHE_EXPIRED,
    ),

  /** A download ends with the process that ran it: without this, its address would wait for ever. */
  failInterruptedDownloads: () =>
    execute(
      'UPDATE file_cache SET download_status = ? WHERE download_status = ?',
      DownloadStatus.FAILED,
      DownloadStatus.DOWNLOADING,
    ),

  getPendingDownloads: () =>
    read('WHERE download_status IN (?, ?) ORDER BY last_accessed DESC', [
      DownloadStatus.PENDING,
      DownloadStatus.FAILED,
    ]),

  async getTotalCacheSize(): Promise<number> {
    const row = await database().first<{ total: number }>(
      'SELECT COALESCE(SUM(file_size), 0) AS total FROM file_cache WHERE download_status = ?',
      [DownloadStatus.COMPLETED],
    );
    return row?.total ?? 0;
  },

  /** Files that were last used before a time, the longest unused first. */
  getOldFiles: (before: number, limit: number, except: readonly FileCacheType[] = []) =>
    read(
      `WHERE download_status = ? AND last_accessed < ? AND file_type NOT IN (${except.join()})
       ORDER BY last_accessed LIMIT ?`,
      [DownloadStatus.COMPLETED, before, limit],
    ),

  deleteByUrl: (url: string) => execute('DELETE FROM file_cache WHERE url = ?', url),

  deleteExpiredRecords: (before: number) =>
    execute(
      'DELETE FROM file_cache WHERE download_status = ? AND last_accessed < ?',
      DownloadStatus.CACHE_EXPIRED,
      before,
    ),
};

/** Every change counts as a use: what is evicted first depends on it. */
const update = (url: string, changes: string, ...args: SqlValue[]) =>
  execute(
    `UPDATE file_cache SET ${changes}, last_accessed = ? WHERE url = ?`,
    ...args,
    Date.now(),
    url,
  );

/** Local copies of remote files: each is fetched once, and found again without a network. */

import { Emitter } from '../../core/async/emitter';
import { pause } from '../../core/async/pause';
import { logDebug, logError, logWarn } from '../../core/log';
import { MINUTE } from '../../core/time/durations';
import { isHttpUrl, loggableUrl } from '../../core/webAddress';
import { files } from '../../platform/storage/files';
import { toFileUri, toPlainPath } from '../../platform/storage/paths';
import { device } from '../../platform/system/device';
import type { FileCacheRecord } from '../database/schema';
import { sqliteService } from '../database/sqliteService';
import { CACHE_DIRECTORIES, CACHE_ROOT, thumbnailPathOf } from './cacheTree';
import { cleanUp, removeLeftovers, SIZE_LIMIT } from './cleanUp';
import { DownloadQueue } from './downloadQueue';
import { DownloadStatus, FileCacheType, fileCacheDAO } from './fileCacheDAO';
import { forgetShown } from './shownFiles';
import { storeDownload, type Wanted } from './storeDownload';
import { writeThumbnail } from './thumbnail';

/** Milliseconds: how a file is waited for that someone else is writing. */
const OTHER_WRITER = { askEvery: 500, giveUpAfter: 30_000 };

export class FileCacheManager {
  private readonly queue = new DownloadQueue();
  private readonly downloads = new Map<string, Promise<string>>();
  private readonly lookups = new Map<string, Promise<FileCacheRecord | null>>();
  private readonly progress = new Map<string, number>();
  private readonly rowChanges = new Emitter<Record<string, [FileCacheRecord | null]>>();
  private readonly progressChanges = new Emitter<Record<string, [number]>>();
  private recovery: Promise<void> | undefined;
  private isInitialized = false;

  /** Nothing else waits for it: directories are made when they are written to. */
  async init(): Promise<void> {
    if (this.isInitialized) return;
    await this.ready();
    for (const directory of CACHE_DIRECTORIES) await files.makeDirectory(directory);
    this.isInitialized = true;
    logDebug('[FileCacheManager] Initialized, cache dir:', CACHE_ROOT);
    inBackground(
      'Cleanup error:',
      removeLeftovers().then(() => this.cleanUp()),
    );
  }

  /** The copy, if it is whole and still there; else null, and `fetch` starts its download. */
  async getLocalPath(
    url: string,
    kind: FileCacheType,
    fetch = true,
    fileName?: string,
  ): Promise<string | null> {
    if (!url || url.startsWith('file://')) return url;
    if (!isHttpUrl(url)) return null;
    const row = await this.rowOf(url);
    const path = copyOf(row);
    if (row && path && (await files.exists(path))) return this.used(row, path);
    if (path) {
      logWarn(`[FileCacheManager] ⚠️ 缓存文件缺失，清除记录 | url=${loggableUrl(url)}`);
      await fileCacheDAO.markCacheExpired(url);
      this.evicted(url);
    }
    // A download logs its own failure.
    if (fetch) this.downloadFile(url, kind, fileName).catch(() => {});
    return null;
  }

  /** Null while there is none; what is missing for one is then started. */
  async getThumbPath(url: string): Promise<string | null> {
    if (!isHttpUrl(url)) return null;
    const row = await this.rowOf(url);
    if (row?.thumb_path) {
      return (await files.exists(row.thumb_path)) ? this.used(row, row.thumb_path) : null;
    }
    const path = copyOf(row);
    if (!path) this.downloadFile(url, FileCacheType.IMAGE).catch(() => {});
    else if (await files.exists(path)) this.makeThumbnail(url, path);
    return null;
  }

  /** Resolves to the plain path. Callers of one address share a download, on the first one's terms. */
  downloadFile(url: string, kind: FileCacheType, fileName?: string): Promise<string> {
    if (!isHttpUrl(url)) return Promise.reject(new Error(`Invalid URL: ${loggableUrl(url)}`));
    const download =
      this.downloads.get(url) ??
      this.obtain({ url, kind, fileName }).finally(() => this.downloads.delete(url));
    this.downloads.set(url, download);
    return download;
  }

  /** The file that was uploaded is the copy of its address. It stays where it is. */
  async recordSenderFile(
    url: string,
    localPath: string,
    kind: FileCacheType,
    extra?: object,
  ): Promise<void> {
    await this.ready();
    const path = toPlainPath(localPath);
    await fileCacheDAO.insert({
      url,
      local_path: path,
      file_type: kind,
      file_size: (await files.stat(path).catch(() => null))?.size,
      download_status: DownloadStatus.COMPLETED,
      extra: extra && JSON.stringify(extra),
    });
    await this.announce(url);
  }

  /** Tells the address's row, or null, soon and after every change. */
  subscribe(url: string, callback: (row: FileCacheRecord | null) => void): () => void {
    this.rowOf(url)
      .catch(error => {
        logError(`[FileCacheManager] Subscribe lookup failed: ${loggableUrl(url)}`, error);
        return null;
      })
      .then(callback);
    return this.rowChanges.on(url, callback);
  }

  subscribeProgress(url: string, callback: (fraction: number) => void): () => void {
    return this.progressChanges.on(url, callback);
  }

  /** Also while it waits for its turn. A row may say the same of a run that has ended. */
  isDownloading(url: string): boolean {
    return this.downloads.has(url);
  }

  getProgress(url: string): number {
    return this.progress.get(url) ?? 0;
  }

  private async obtain(wanted: Wanted): Promise<string> {
    const { url, kind } = wanted;
    const row = await this.rowOf(url);
    const path = copyOf(row);
    if (path && (await files.exists(path))) return path;
    if (row?.download_status === DownloadStatus.DOWNLOADING) return waitForOtherWriter(url);
    if (row) {
      await this.setStatus(url, DownloadStatus.PENDING);
    } else {
      // A picture with a name came as a file, and the clean-up keeps it as one.
      const isFile = kind === FileCacheType.IMAGE && wanted.fileName;
      await fileCacheDAO.insert({ url, file_type: isFile ? FileCacheType.FILE : kind });
      await this.announce(url);
      logDebug(`[FileCacheManager] 📝 新建缓存记录 | url=${loggableUrl(url)}`);
    }
    return this.queue.run(kind, () => this.download(wanted));
  }

  private async download(wanted: Wanted): Promise<string> {
    const { url, kind } = wanted;
    try {
      this.progress.delete(url);
      await this.setStatus(url, DownloadStatus.DOWNLOADING);
      const { path, size } = await storeDownload(wanted, part => this.publishProgress(url, part));
      forgetShown(path);
      await fileCacheDAO.updateLocalPath(url, path, size);
      logDebug(`[FileCacheManager] ✅ 下载完成 | url=${loggableUrl(url)} | size=${size}`);
      this.publishProgress(url, 1);
      await this.announce(url);
      if (kind === FileCacheType.IMAGE) this.makeThumbnail(url, path);
      inBackground('Cleanup error:', this.cleanUpWhenFull());
      return path;
    } catch (error) {
      logError(`[FileCacheManager] Download failed: ${loggableUrl(url)}`, error);
      this.progress.delete(url);
      await this.setStatus(url, DownloadStatus.FAILED).catch(failure => {
        logError(
          `[FileCacheManager] Failed to persist download status: ${loggableUrl(url)}`,
          failure,
        );
        // Else every request would wait for this download until the app ends.
        this.recovery = undefined;
      });
      throw error;
    }
  }

  private makeThumbnail(url: string, picture: string): void {
    const make = async () => {
      const thumbnail = thumbnailPathOf(url);
      if (!(await files.exists(thumbnail))) {
        await writeThumbnail(toFileUri(picture), thumbnail);
        forgetShown(thumbnail);
      }
      await fileCacheDAO.updateThumbPath(url, thumbnail);
      await this.announce(url);
    };
    inBackground(`Thumbnail generation failed: ${loggableUrl(url)}`, make());
  }

  private async cleanUpWhenFull(): Promise<void> {
    if ((await fileCacheDAO.getTotalCacheSize()) >= SIZE_LIMIT) await this.cleanUp();
  }

  private cleanUp(): Promise<void> {
    return cleanUp(url => this.evicted(url));
  }

  private evicted(url: string): void {
    this.progress.delete(url);
    inBackground(`Subscribe lookup failed: ${loggableUrl(url)}`, this.announce(url));
  }

  /** Noted to within minutes: each picture that shows comes here, and messages wait for every write. */
  private async used(row: FileCacheRecord, path: string): Promise<string> {
    const now = Date.now();
    if ((row.last_accessed ?? 0) < now - 10 * MINUTE) {
      // The other views that were given this row need not write it again.
      row.last_accessed = now;
      await fileCacheDAO.updateLastAccessed(row.url);
    }
    return device.os === 'android' ? toFileUri(path) : path;
  }

  private async setStatus(url: string, status: DownloadStatus): Promise<void> {
    await fileCacheDAO.updateDownloadStatus(url, status);
    await this.announce(url);
  }

  private async announce(url: string): Promise<void> {
    this.rowChanges.emit(url, await fileCacheDAO.getByUrl(url));
  }

  /** Rises only, and by whole per cents: a large file reports thousands of times. */
  private publishProgress(url: string, fraction: number): void {
    const shown = Math.min(1, Math.floor(fraction * 100) / 100);
    if (!(shown > this.getProgress(url))) return;
    this.progress.set(url, shown);
    this.progressChanges.emit(url, shown);
  }

  /** Asked for many times at once: in a chat the same face stands beside each message. */
  private async rowOf(url: string): Promise<FileCacheRecord | null> {
    await this.ready();
    const lookup =
      this.lookups.get(url) ?? fileCacheDAO.getByUrl(url).finally(() => this.lookups.delete(url));
    this.lookups.set(url, lookup);
    return lookup;
  }

  /** A picture may be asked for before the start-up is through, or it would wait for a dead download. */
  private async ready(): Promise<void> {
    await sqliteService.ensureOpen();
    this.recovery ??= fileCacheDAO.failInterruptedDownloads().catch(error => {
      this.recovery = undefined;
      logError('[FileCacheManager] Recovery failed:', error);
    });
    await this.recovery;
  }
}

export const fileCacheManager = new FileCacheManager();

/** A row may still name the place of a copy that is being replaced, or failed to be. */
export const copyOf = (row: FileCacheRecord | null | undefined): string | null =>
  (row?.download_status === DownloadStatus.COMPLETED && row.local_path) || null;

/** The transfer of a chat history fills rows too. */
async function waitForOtherWriter(url: string): Promise<string> {
  const { askEvery, giveUpAfter } = OTHER_WRITER;
  for (let waited = 0; waited < giveUpAfter; waited += askEvery) {
    await pause(askEvery);
    const row = await fileCacheDAO.getByUrl(url);
    const path = copyOf(row);
    if (path) return path;
    if (row?.download_status === DownloadStatus.FAILED) throw new Error('Download failed');
  }
  throw new Error('Download timeout');
}

function inBackground(failure: string, work: Promise<unknown>): void {
  work.catch(error => logError(`[FileCacheManager] ${failure}`, error));
}

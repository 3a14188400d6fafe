import { useEffect, useState } from 'react';
import { syncEmitter } from '../../core/events';
import { logWarn } from '../../core/log';
import { isHttpUrl } from '../../core/webAddress';
import { toFileUri } from '../../platform/storage/paths';
import type { FileCacheRecord } from '../database/schema';
import { DownloadStatus, FileCacheType } from './fileCacheDAO';
import { copyOf, fileCacheManager } from './fileCacheManager';

/** The last row that any view saw of an address: the next view begins with it. */
const seen = new Map<string, FileCacheRecord>();

export interface CachedFile {
  /** As "file://" URIs. */
  localPath: string | null;
  thumbPath: string | null;
  downloadStatus: DownloadStatus | null;
  isCached: boolean;
  /** Its download is asked for and has not begun. */
  isWaiting: boolean;
  /** False until the cache has said what it knows of the address, even if that is nothing. */
  cacheResolved: boolean;
  /** From 0 to 1. */
  progress: number;
  download(): Promise<string>;
}

/** Follows a remote file's copy. `fetch` downloads a missing one, except of the kind FILE. */
export function useFileCache(
  url: string | undefined,
  kind: FileCacheType,
  fetch = true,
  fileName?: string,
): CachedFile {
  const remote = url && isHttpUrl(url) ? url : undefined;
  const [answer, setAnswer] = useState<{ url: string; row: FileCacheRecord | null }>();
  // Only to draw again: the figure is read from the manager, which has it for a late view too.
  const [, setReported] = useState(0);

  useEffect(() => {
    if (!remote) return;
    let isLive = true;
    const endRows = fileCacheManager.subscribe(remote, row => {
      if (!isLive) return;
      if (row) seen.set(remote, row);
      else seen.delete(remote);
      setAnswer({ url: remote, row });
    });
    const endProgress = fileCacheManager.subscribeProgress(remote, setReported);
    const fetchMissing = () => {
      if (!fetch || kind === FileCacheType.FILE) return;
      fileCacheManager.getLocalPath(remote, kind, true, fileName).catch(() => {});
    };
    fetchMissing();
    const endRetries = syncEmitter.on('backOnline', () => {
      if (seen.get(remote)?.download_status === DownloadStatus.FAILED) fetchMissing();
    });
    return () => {
      isLive = false;
      endRetries();
      endRows();
      endProgress();
    };
  }, [remote, kind, fetch, fileName]);

  const row = remote ? (answer?.url === remote ? answer.row : seen.get(remote)) : null;
  const copy = copyOf(row);
  const isDownloading = row?.download_status === DownloadStatus.DOWNLOADING;
  return {
    localPath: copy && toFileUri(copy),
    thumbPath: row?.thumb_path ? toFileUri(row.thumb_path) : null,
    downloadStatus: row?.download_status ?? null,
    isCached: copy !== null,
    isWaiting:
      row?.download_status === DownloadStatus.PENDING && fileCacheManager.isDownloading(row.url),
    cacheResolved: row !== undefined,
    progress: isDownloading ? fileCacheManager.getProgress(row.url) : copy ? 1 : 0,
    async download() {
      if (remote) return fileCacheManager.downloadFile(remote, kind, fileName);
      logWarn(`[useFileCache] download skipped: ${url ? 'not a remote url' : 'empty url'}`);
      throw new Error(url ? '文件尚未上传完成' : '文件下载地址为空');
    },
  };
}

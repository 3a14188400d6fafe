/** What the bubble of a file or a video says of its upload and its download. */
import { formatFileSize } from '../../core/formatFileSize';
import { DownloadStatus } from '../../storage/fileCache/fileCacheDAO';

export type TransferState =
  'uploading' | 'expired' | 'waiting' | 'downloading' | 'failed' | 'evicted' | 'here' | 'remote';

export interface TransferFacts {
  isUploading: boolean;
  /** Its address is a file of this device. */
  isLocal: boolean;
  isExpired: boolean;
  cacheResolved: boolean;
  downloadStatus: DownloadStatus | null;
  /** Asked for, while other downloads take up the line. */
  isWaiting: boolean;
}

export function transferStateOf(facts: TransferFacts): TransferState {
  const { downloadStatus } = facts;
  if (facts.isUploading) return 'uploading';
  if (facts.isLocal || downloadStatus === DownloadStatus.COMPLETED) return 'here';
  if (facts.isExpired && facts.cacheResolved) return 'expired';
  if (facts.isWaiting) return 'waiting';
  if (downloadStatus === DownloadStatus.DOWNLOADING) return 'downloading';
  if (downloadStatus === DownloadStatus.FAILED) return 'failed';
  return downloadStatus === DownloadStatus.CACHE_EXPIRED ? 'evicted' : 'remote';
}

export interface StatusLine {
  text: string;
  tone: 'accent' | 'danger' | 'warning' | 'muted';
}

export function statusLineOf(state: TransferState, percent: number, size = 0): StatusLine {
  if (state === 'uploading' || state === 'downloading')
    return { text: `${percent}%`, tone: 'accent' };
  if (state === 'waiting') return { text: '等待下载', tone: 'accent' };
  if (state === 'expired') return { text: '已过期', tone: 'danger' };
  if (state === 'failed') return { text: '下载失败', tone: 'danger' };
  if (state === 'evicted') return { text: '缓存已失效', tone: 'warning' };
  return { text: size > 0 ? formatFileSize(size) : '', tone: 'muted' };
}

/** What failed is not tried again unasked. A file of unknown size counts as small. */
export function shouldAutoDownload(
  facts: TransferFacts,
  size: number | undefined,
  settings: { autoDownloadMedia: boolean; autoDownloadMaxSizeMB: number },
): boolean {
  const state = transferStateOf(facts);
  return (
    settings.autoDownloadMedia &&
    facts.cacheResolved &&
    (state === 'evicted' || (state === 'remote' && facts.downloadStatus === null)) &&
    (size ?? 0) <= settings.autoDownloadMaxSizeMB * 1024 * 1024
  );
}

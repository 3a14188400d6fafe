import { explainWriteFailure } from '../../core/diskFull';
import { showAlert } from '../../platform/dialogs/alert';
import { isLocalFile, toFileUri } from '../../platform/storage/paths';
import type { FileCacheType } from '../../storage';
import { fileCacheManager } from '../../storage/fileCache/fileCacheManager';
import { useFileCache } from '../../storage/fileCache/useFileCache';
import { isChatFileExpired } from '../expiry';
import {
  statusLineOf,
  type TransferFacts,
  type TransferState,
  transferStateOf,
} from './transferState';

/** What the bubbles of files and of videos are told. */
export interface AttachmentProps {
  /** A remote address or a local file. */
  fileUrl: string;
  fileName?: string;
  fileSize?: number;
  mimeType?: string;
  /** When the message was sent, in epoch milliseconds. */
  timestamp?: number;
  /** From 0 to 1, while it is being uploaded. */
  uploadProgress?: number;
  /** Told what a tap has opened. */
  onPress?(address: string): void;
  onLongPress?(): void;
}

const ON_ITS_WAY: readonly TransferState[] = ['uploading', 'waiting', 'downloading'];

export function useTransfer(props: AttachmentProps, kind: FileCacheType) {
  const { fileUrl, fileName, uploadProgress = 1 } = props;
  const cache = useFileCache(fileUrl, kind, false, fileName);
  const facts: TransferFacts = {
    ...cache,
    isUploading: uploadProgress < 1,
    isLocal: isLocalFile(fileUrl),
    isExpired: isChatFileExpired(props.timestamp),
  };
  const state = transferStateOf(facts);
  const percent = Math.round((facts.isUploading ? uploadProgress : cache.progress) * 100);
  return {
    cache,
    facts,
    state,
    /** Undefined when nothing is on its way. */
    percent: ON_ITS_WAY.includes(state) ? percent : undefined,
    status: statusLineOf(state, percent, props.fileSize),

    /** Asks the disk, not the row: the system may have taken the copy away. Counts as a use. */
    async findCopy(): Promise<string | null> {
      if (facts.isLocal) return toFileUri(fileUrl);
      const path = await fileCacheManager.getLocalPath(fileUrl, kind, false).catch(() => null);
      return path ? toFileUri(path) : null;
    },

    /** For a download that the person asked for. */
    download(failure: string): void {
      cache.download().catch(error => showAlert('下载失败', explainWriteFailure(error, failure)));
    },
  };
}

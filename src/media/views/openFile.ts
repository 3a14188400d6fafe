import { logError } from '../../core/log';
import type { FileContent } from '../../core/messages/content';
import { showAlert } from '../../platform/dialogs/alert';
import { handOver } from '../../platform/sharing/handOver';
import { isLocalFile } from '../../platform/storage/paths';
import { device } from '../../platform/system/device';
import { FileCacheType } from '../../storage';
import { fileCacheManager } from '../../storage/fileCache/fileCacheManager';
import { isChatFileExpired } from '../expiry';
import { isCloudDocument, previewFile } from '../filePreview/openPreview';
import { typeForApps, UNKNOWN_TYPE } from '../upload/mimeTypes';

/** Hands a local file to another app. Says so when that fails, and never rejects. */
export async function openFile(path: string, mimeType?: string, name?: string): Promise<void> {
  try {
    const isKnown = mimeType && mimeType !== UNKNOWN_TYPE;
    await handOver.open(path, { mimeType: isKnown ? mimeType : typeForApps(path), name });
  } catch (error) {
    logError(`[FileOpener] 打开文件失败: ${mimeType}`, error);
    showAlert(
      '无法打开文件',
      device.os === 'android' ? '未找到可以打开该文件的应用，请安装相关应用后重试' : '打开文件失败',
    );
  }
}

/** One that was found apart from its chat. After a month only this device may still have it. */
export async function openFoundFile({ url, name, mimeType }: FileContent, sentAt?: number) {
  let copy = isLocalFile(url) ? url : null;
  if (isChatFileExpired(sentAt) && !isCloudDocument(name)) {
    copy ??= await fileCacheManager.getLocalPath(url, FileCacheType.FILE, false).catch(() => null);
  }
  if (copy) await openFile(copy, mimeType, name);
  else previewFile(url, name);
}

import { logError } from '../../core/log';
import { showAlert } from '../../platform/dialogs/alert';
import { handOver } from '../../platform/sharing/handOver';
import { device } from '../../platform/system/device';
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

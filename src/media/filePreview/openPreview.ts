import { getCurrentConfig } from '../../core/config';
import { explain, RefusedError } from '../../core/errors';
import { logDebug, logWarn } from '../../core/log';
import { openRoute } from '../../core/navigation/navigation';
import { isHttpUrl } from '../../core/webAddress';
import { showAlert } from '../../platform/dialogs/alert';

/** Where the preview server shows a file, which it fetches itself. */
export function buildKKFileViewUrl(fileUrl: string): string {
  const { previewUrl, baseURL } = getCurrentConfig();
  const base64 = btoa(String.fromCharCode(...new TextEncoder().encode(fileUrl)));
  const query = `url=${encodeURIComponent(base64)}&pdf.sidebar.open=false&office.viewState=hide`;
  return `${previewUrl || `${baseURL}/preview/onlinePreview`}?${query}`;
}

/** Never throws: a failure goes to `onError`, or else into an alert. */
export function openKKFileView(
  fileUrl: string,
  { fileName, onError }: { fileName?: string; onError?(error: unknown): void } = {},
): void {
  try {
    if (!isHttpUrl(fileUrl)) throw new RefusedError('请等待文件上传完成后再预览');
    // Neither address: a cloud file's is signed, and opens it for whoever has it.
    logDebug('[FilePreview] 打开预览:', { fileName });
    openRoute('FilePreview', { previewUrl: buildKKFileViewUrl(fileUrl), fileName, fileUrl });
  } catch (error) {
    logWarn('[FilePreview] 打开预览失败:', error);
    if (onError) onError(error);
    else showAlert('预览失败', explain(error, '无法预览该文件，请稍后重试'));
  }
}

export const isCloudDocument = (fileName: string) => /\.vey$/i.test(fileName);

/** A cloud document in its own viewer, any other file on the preview server. */
export function previewFile(fileUrl: string, fileName: string): void {
  if (isCloudDocument(fileName)) openRoute('VeyDocumentPreview', { fileUrl, fileName });
  else openKKFileView(fileUrl, { fileName });
}

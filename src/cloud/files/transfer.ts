/** Files on their way between the device and a space. */
import { RefusedError } from '../../core/errors';
import { type PickedFile, type PickedMedia, pickFiles, pickMedia } from '../../media/pick/pick';
import { extensionOf } from '../../media/upload/mimeTypes';
import { openFile } from '../../media/views/openFile';
import { files } from '../../platform/storage/files';
import type { CloudPlace } from '../cloudDocumentApi';
import { changeCloud } from '../queries';
import type { CloudNode } from '../records';
import { brokenLimitOf, type CloudUploadFile, MOST_FILES } from './limits';

/** Whoever cancels gets an empty list. */
export const pickCloudFiles = async () =>
  (await pickFiles({ check: validateMobileCloudFiles })).map(toUploadFile);
export const pickCloudMedia = async () =>
  (await pickMedia({ limit: MOST_FILES, check: validateMobileCloudFiles })).map(toUploadFile);

export function validateMobileCloudFiles(picked: readonly { size: number }[]): void {
  const broken = brokenLimitOf(picked);
  if (broken) throw new RefusedError(broken);
}

/** The picker's copies are gone afterwards, whatever came of it. */
export async function uploadCloudFiles(picked: CloudUploadFile[], target: CloudPlace) {
  try {
    validateMobileCloudFiles(picked);
    await changeCloud(api => api.uploadFiles(picked, target));
  } finally {
    for (const { uri } of picked) files.remove(uri).catch(() => {});
  }
}

/** Hands the file to the system's viewer. */
export async function downloadAndOpenCloudFile(
  { name, mimeType, currentOssKey }: Pick<CloudNode, 'name' | 'mimeType' | 'currentOssKey'>,
  address = currentOssKey,
): Promise<void> {
  if (!address) throw new RefusedError('文件地址不存在');
  const path = `${files.temporaryDirectory}/cloud-${Date.now()}${extensionOf(name) || '.file'}`;
  await files.download(address, path);
  await openFile(path, mimeType, name);
}

const toUploadFile = (picked: PickedFile | PickedMedia): CloudUploadFile => ({
  uri: picked.uri,
  name: picked.fileName || '未命名文件',
  size: picked.fileSize ?? 0,
  type: picked.mimeType,
});

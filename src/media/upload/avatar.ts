/** The picture of a person, or of anything else that is shown like one. */
import { logWarn } from '../../core/log';
import { FileCacheType } from '../../storage';
import { fileCacheManager } from '../../storage/fileCache/fileCacheManager';
import { type PickedPhoto, pickSquarePhoto } from '../pick/pick';
import { uploadFile } from './upload';

export const pickAvatar = () => pickSquarePhoto(750);

/** Resolves to its address, under which this device shows it without a download. */
export async function uploadAvatar({ uri, mimeType = 'image/jpeg' }: PickedPhoto): Promise<string> {
  const url = await uploadFile({ uri, name: 'avatar.png', type: mimeType });
  await fileCacheManager
    .recordSenderFile(url, uri, FileCacheType.AVATAR)
    .catch(error => logWarn('[avatar] Failed to keep the copy:', error));
  return url;
}

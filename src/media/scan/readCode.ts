import { logError } from '../../core/log';
import { showAlert } from '../../platform/dialogs/alert';
import { pickPhotos } from '../pick/pick';
import { discardPickedCopy } from '../pick/pickedCopy';

/** The text of the code in a local picture. When there is none to be had, that has been said. */
export async function readCode(path: string | Promise<string>): Promise<string | null> {
  try {
    // The decoder is loaded by who asks, not with every picture that is shown.
    const [{ scanPicture }, picture] = await Promise.all([
      import('../../platform/recognition/codeReader'),
      path,
    ]);
    const text = await scanPicture(picture);
    if (!text) showAlert('未识别到二维码', '图片中未检测到二维码');
    return text;
  } catch (error) {
    logError('[scan] Failed to read a picture:', error);
    showAlert('识别失败', '请稍后重试');
    return null;
  }
}

/** The text of the code in a picture that the person chooses. */
export async function readCodeFromAlbum(): Promise<string | null> {
  const [photo] = await pickPhotos({ limit: 1 });
  if (!photo) return null;
  const text = await readCode(photo.uri);
  void discardPickedCopy(photo.uri);
  return text;
}

/**
 * Lets the person pick something on the device. Nothing here rejects: who cancels gets nothing, and a
 * refused permission or a failure has been put into words by the time nothing comes back.
 */

import { type RefusalWords, requirePermission } from '../../core/device/permissions';
import { explainWriteFailure } from '../../core/diskFull';
import { RefusedError } from '../../core/errors';
import { logError, logWarn } from '../../core/log';
import { isVideoFile } from '../../core/messages/content';
import { showAlert } from '../../platform/dialogs/alert';
import { pickers } from '../../platform/media/pickers';
import type { AlbumOptions, Checked, Picked } from '../../platform/media/pickers.types';
import { pictures } from '../../platform/media/pictures';
import type { PermissionName } from '../../platform/privacy/permissions.types';
import { device } from '../../platform/system/device';
import { videoFiles } from '../../platform/video/videoFiles';
import { lastingToast } from '../../ui/overlays/showToast';
import { centredSquare } from './crop';
import { withoutHeic } from './jpeg';
import { discardPickedCopy } from './pickedCopy';

interface PickedCopy {
  /** A path of `files`; `files.show` makes an address for a view of it. */
  uri: string;
  fileName: string;
  fileSize?: number;
  mimeType?: string;
}

export interface PickedPhoto extends PickedCopy {
  kind: 'image';
  width: number;
  height: number;
}

export interface PickedVideo extends PickedCopy {
  kind: 'video';
  /** Whole seconds; missing when the video doesn't tell. */
  duration?: number;
}

export interface PickedFile extends PickedCopy {
  kind: 'file';
}

export type PickedMedia = PickedPhoto | PickedVideo;

/** Photos and videos of the album, in the order they were picked. */
export const pickMedia = (options: Checked & { limit: number }): Promise<PickedMedia[]> =>
  fromAlbum({ ...options, withVideos: true }, mediaOf);

/** What was picked when the system ended the app. To be asked for once. */
export async function pickedBefore(): Promise<PickedMedia[]> {
  try {
    return await Promise.all((await pickers.left()).map(mediaOf));
  } catch (error) {
    logWarn('[pick] Lost with the last start:', error);
    return [];
  }
}

export const pickPhotos = ({ limit }: { limit: number }): Promise<PickedPhoto[]> =>
  fromAlbum({ limit }, photoOf);

/** A JPEG of `side` × `side` pixels, as for an avatar. */
export async function pickSquarePhoto(side: number, quality = 0.9): Promise<PickedPhoto | null> {
  const [photo] = await fromAlbum({ limit: 1, isSquare: true }, async picked => {
    const photo = await photoOf(picked);
    const crop = centredSquare(photo);
    const square = await pictures.resize(photo.uri, { crop, width: side, height: side, quality });
    void discardPickedCopy(photo.uri);
    return photoOf({ ...square, mimeType: 'image/jpeg' });
  });
  return photo ?? null;
}

export async function takePhoto(): Promise<PickedPhoto | null> {
  const words = { title: '无法拍照', ability: '相机' };
  try {
    const picked = (await requirePermission(['CAMERA'], words)) && (await pickers.fromCamera());
    return picked ? await photoOf(picked) : null;
  } catch (error) {
    showFailure('拍照失败', 'Camera Error:', error);
    return null;
  }
}

/** One file, by default of any type. */
export async function pickFile(mimeType?: string): Promise<PickedFile | PickedVideo | null> {
  try {
    const [picked] = await pickers.documents({ mimeType });
    if (!picked) return null;
    return isVideo(picked) ? await videoOf(picked) : { kind: 'file', ...copyOf(picked) };
  } catch (error) {
    showFailure('文件选择失败', 'DocumentPicker Error:', error);
    return null;
  }
}

/** Any number of them, none looked into. */
export async function pickFiles({ check }: Checked): Promise<PickedFile[]> {
  try {
    const all = await pickers.documents({ multiple: true, check });
    return all.map(picked => ({ kind: 'file', ...copyOf(picked) }));
  } catch (error) {
    showFailure('文件选择失败', 'DocumentPicker Error:', error);
    return [];
  }
}

const ALBUM: RefusalWords = { title: '无法打开相册', ability: '相册' };

const albumPermissions = (): PermissionName[] =>
  device.androidApiLevel >= 33
    ? ['READ_MEDIA_IMAGES', 'READ_MEDIA_VIDEO']
    : ['READ_EXTERNAL_STORAGE'];

async function fromAlbum<Item>(
  options: AlbumOptions,
  read: (picked: Picked) => Promise<Item>,
): Promise<Item[]> {
  const notice = lastingToast('正在处理…');
  try {
    if (!(await requirePermission(albumPermissions(), ALBUM))) return [];
    const all = await pickers.fromAlbum({ ...options, onCopying: notice.begin });
    if (all.length > options.limit) {
      all.forEach(discard);
      showAlert('提示', `一次最多选择 ${options.limit} 个，请重新选择`);
      return [];
    }
    // One that is no picture doesn't hold up the others.
    const results = await Promise.allSettled(all.map(read));
    const unreadable = all.filter((_, index) => results[index]?.status === 'rejected');
    if (unreadable.length > 0) {
      unreadable.forEach(discard);
      showAlert('图片选择失败', `无法读取 ${unreadable.map(nameOf).join('、')}`);
    }
    return results.flatMap(result => (result.status === 'fulfilled' ? [result.value] : []));
  } catch (error) {
    // A phone gives nothing at all when it can't read one of them.
    const advice = options.limit > 1 ? '其中有无法读取的内容，请分开选择' : undefined;
    showFailure('图片选择失败', 'ImagePicker Error:', error, advice);
    return [];
  } finally {
    notice.end();
  }
}

const nameOf = ({ name, path }: Picked) => name || path.slice(path.lastIndexOf('/') + 1);

const mediaOf = (picked: Picked): Promise<PickedMedia> =>
  isVideo(picked) ? videoOf(picked) : photoOf(picked);

const isVideo = (picked: Picked) => isVideoFile(picked.mimeType, nameOf(picked));

const copyOf = (picked: Picked): PickedCopy => ({
  uri: picked.path,
  fileName: nameOf(picked),
  fileSize: picked.size,
  mimeType: picked.mimeType,
});

async function photoOf(picked: Picked): Promise<PickedPhoto> {
  const photo = await withoutHeic(picked);
  const { path, width, height } = photo;
  const size = width && height ? { width, height } : await pictures.sizeOf(path);
  return { kind: 'image', ...copyOf(photo), ...size };
}

/** One that can't be played here may still play for whoever gets it. */
async function videoOf(picked: Picked): Promise<PickedVideo> {
  const seconds = picked.duration ?? (await videoFiles.durationOf(picked.path).catch(() => 0));
  const isKnown = Number.isFinite(seconds) && seconds > 0;
  return { kind: 'video', ...copyOf(picked), ...(isKnown && { duration: Math.ceil(seconds) }) };
}

const discard = ({ path }: Picked) => void discardPickedCopy(path);

function showFailure(title: string, logTag: string, error: unknown, advice = '请稍后重试'): void {
  if (error instanceof RefusedError) {
    showAlert('错误', error.message);
    return;
  }
  logError(logTag, error);
  showAlert(title, explainWriteFailure(error, advice));
}

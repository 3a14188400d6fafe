import { oneAtATime } from '../../core/async/oneAtATime';
import { files } from '../../platform/storage/files';

const SHORTER_SIDE = 200;

/** A screen full of photos, decoded at once, is more than a phone's memory holds. */
const inTurn = oneAtATime();

/** A small JPEG in the picture's own proportions. */
export const writeThumbnail = (picture: string, thumbnail: string) =>
  inTurn(async () => {
    // Most who use the cache only show avatars, and need no library for pictures.
    const { pictures } = await import('../../platform/media/pictures');
    const { width, height } = await pictures.sizeOf(picture);
    const scale = Math.min(1, SHORTER_SIDE / Math.min(width, height));
    const { path } = await pictures.resize(picture, {
      width: Math.round(width * scale),
      height: Math.round(height * scale),
      quality: 0.7,
    });
    await files.move(path, thumbnail);
  });

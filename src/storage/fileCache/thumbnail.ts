import { files } from '../../platform/storage/files';

const SHORTER_SIDE = 200;

/** A small JPEG in the picture's own proportions. */
export async function writeThumbnail(picture: string, thumbnail: string): Promise<void> {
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
}

/*
 * Reads picture sizes and makes scaled JPEG copies with the browser's own decoder. `resize` has
 * `scaled` cut, shrink and encode the picture, then keeps the blob and answers with its path and
 * the size asked for. `scaled` is exported so that a caller can have the blob without keeping it.
 */
import { blobOf } from '../storage/files.web';
import { jpegOf, keepBlob, withAddress } from './blobs.web';
import type { Pictures, Size } from './pictures.types';

export const pictures: Pictures = {
  // An image element reads the size without decoding the pixels.
  sizeOf: path =>
    withAddress(
      path,
      src =>
        new Promise<Size>((resolve, reject) => {
          // Load events come in a later task, so handlers set after `src` still hear them.
          const image = Object.assign(new Image(), { src });
          image.onload = () => resolve({ width: image.naturalWidth, height: image.naturalHeight });
          image.onerror = () => reject(new Error('Not a picture'));
        }),
    ),

  async resize(path, options) {
    const { width, height } = options;
    const jpeg = await scaled(path, options);
    return { path: await keepBlob(jpeg, 'pictures', '.jpg'), width, height };
  },
};

export async function scaled(
  path: string,
  { width, height, crop, quality }: Parameters<Pictures['resize']>[1],
) {
  const original = await blobOf(path);
  const size = { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' } as const;
  // Decoding and scaling happen beside the page's thread.
  const bitmap = await (crop
    ? createImageBitmap(original, crop.x, crop.y, crop.width, crop.height, size)
    : createImageBitmap(original, size));
  // The bitmap is closed only once encoding has ended, well or badly: a closed one has no pixels
  // left.
  return jpegOf(bitmap, bitmap, quality).finally(() => bitmap.close());
}

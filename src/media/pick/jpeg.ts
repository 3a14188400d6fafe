import { oneAtATime } from '../../core/async/oneAtATime';
import type { Picked } from '../../platform/media/pickers.types';
import { pictures } from '../../platform/media/pictures';
import { files } from '../../platform/storage/files';

/** Nine photos, decoded at once, are more than a phone's memory holds. */
const inTurn = oneAtATime();

/**
 * A photo as a new file in the cache directory, of `longest` pixels at most. What the camera has
 * noted in the old one stays there, the place for example.
 */
export const toJpeg = (path: string, { quality = 0.95, longest = Number.POSITIVE_INFINITY } = {}) =>
  inTurn(async () => {
    const { width, height } = await pictures.sizeOf(path);
    const scale = Math.min(1, longest / Math.max(width, height));
    return pictures.resize(path, {
      width: Math.round(width * scale),
      height: Math.round(height * scale),
      quality,
    });
  });

/**
 * Phones save photos in a form that browsers and older phones can't show: a JPEG takes the place of
 * such a copy. One that this device can't read itself stays as it is.
 */
export async function withoutHeic(copy: Picked): Promise<Picked> {
  const { path, name = '', mimeType = '' } = copy;
  if (!/^image\/hei[cf]/i.test(mimeType)) return copy;
  const jpeg = await toJpeg(path).catch(() => null);
  if (!jpeg) return copy;
  const place = path.replace(/(\.\w+)?$/, '.converted.jpg');
  await files.move(jpeg.path, place);
  await files.remove(path);
  const { size } = await files.stat(place);
  return {
    ...jpeg,
    path: place,
    name: name.replace(/(\.hei[cf])?$/i, '.jpg'),
    size,
    mimeType: 'image/jpeg',
  };
}

import { ImageManipulator, type ImageManipulatorContext, SaveFormat } from 'expo-image-manipulator';
import type { PictureFile, Pictures } from './pictures.types';

export const pictures: Pictures = {
  async sizeOf(path) {
    const context = ImageManipulator.manipulate(path);
    const picture = await context.renderAsync().finally(() => context.release());
    const { width, height } = picture;
    picture.release();
    return { width, height };
  },

  resize(path, { width, height, crop, quality }) {
    const context = ImageManipulator.manipulate(path);
    if (crop) {
      context.crop({ originX: crop.x, originY: crop.y, width: crop.width, height: crop.height });
    }
    return saveJpeg(context.resize({ width, height }), quality);
  },
};

/** Frees the pixels at once: the collector doesn't know how much memory they take. */
async function saveJpeg(context: ImageManipulatorContext, compress: number): Promise<PictureFile> {
  const picture = await context.renderAsync().finally(() => context.release());
  const { uri, width, height } = await picture
    .saveAsync({ format: SaveFormat.JPEG, compress })
    .finally(() => picture.release());
  return { path: uri, width, height };
}

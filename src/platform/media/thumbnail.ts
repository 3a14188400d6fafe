/*
 * Renders the picture once to learn its size, queues a resize only if the shorter side is too
 * long, then renders again, saves a JPEG and moves it to `thumbnail`.
 */
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { files } from '../storage/files';
import { toFileUri } from '../storage/paths';
import type { WriteThumbnail } from './thumbnail.types';

export const writeThumbnail: WriteThumbnail = async (picture, thumbnail, { side, quality }) => {
  const context = ImageManipulator.manipulate(toFileUri(picture));
  const { width, height } = await context.renderAsync();
  if (Math.min(width, height) > side) {
    // One side is given and the other follows: 4000 × 3000 with a `side` of 300 becomes 400 × 300.
    context.resize(width < height ? { width: side } : { height: side });
  }
  const small = await context.renderAsync();
  const { uri } = await small.saveAsync({ format: SaveFormat.JPEG, compress: quality });
  await files.move(uri, thumbnail);
};

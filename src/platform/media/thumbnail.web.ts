/*
 * Decodes the picture, draws it at its thumbnail's size on a canvas outside the page, and saves
 * that as a JPEG.
 */
import { blobOf, saveBlob } from '../storage/files.web';
import type { WriteThumbnail } from './thumbnail.types';

export const writeThumbnail: WriteThumbnail = async (picture, thumbnail, { side, quality }) => {
  const bitmap = await createImageBitmap(await blobOf(picture));
  // The 1 keeps small pictures from growing. 4000 × 3000 with a `side` of 300 gives 0.1, so a
  // canvas of 400 × 300.
  const scale = Math.min(1, side / Math.min(bitmap.width, bitmap.height));
  const canvas = new OffscreenCanvas(bitmap.width * scale, bitmap.height * scale);
  const drawing = canvas.getContext('2d');
  if (!drawing) throw new Error('No canvas');
  // A JPEG has no transparency: what shone through would turn black.
  drawing.fillStyle = 'white';
  drawing.fillRect(0, 0, canvas.width, canvas.height);
  drawing.imageSmoothingQuality = 'high';
  drawing.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
  bitmap.close();
  await saveBlob(thumbnail, await canvas.convertToBlob({ type: 'image/jpeg', quality }));
};

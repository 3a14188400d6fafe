/** Between the app's files and the blobs that a browser's media work with. */
import { files, saveBlob } from '../storage/files.web';

/** Writes a new file into a folder of the cache directory. `extension` is like ".jpg", or empty. */
export async function keepBlob(blob: Blob, folder: string, extension: string): Promise<string> {
  const path = `${files.cacheDirectory}/${folder}/${crypto.randomUUID()}${extension}`;
  await saveBlob(path, blob);
  return path;
}

/** The address is good until `use` has ended. */
export async function withAddress<Result>(
  path: string,
  use: (address: string) => Promise<Result>,
): Promise<Result> {
  const { uri, release } = await files.show(path);
  return use(uri).finally(release);
}

/** What is transparent becomes white. */
export function jpegOf(
  source: CanvasImageSource,
  { width, height }: { width: number; height: number },
  quality = 0.9,
): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No canvas');
  context.fillStyle = '#fff';
  context.fillRect(0, 0, width, height);
  context.drawImage(source, 0, 0, width, height);
  return canvas.convertToBlob({ type: 'image/jpeg', quality });
}

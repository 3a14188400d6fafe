import { files } from '../storage/files.web';
import { keepBlob } from './blobs.web';
import { showCamera } from './cameraDialog.web';
import { showCrop } from './cropDialog.web';
import type { Picked, Pickers } from './pickers.types';

export const pickers: Pickers = {
  async fromAlbum({ limit, withVideos, isSquare, check, onCopying }) {
    const chosen = await choose({
      accept: withVideos ? 'image/*,video/*' : 'image/*',
      multiple: limit > 1,
    });
    check?.(chosen);
    if (isSquare) return keepSquare(chosen[0]);
    onCopying?.();
    // One more than the limit tells the caller; copying hundreds would only take time.
    const copies: Picked[] = [];
    try {
      for (const file of chosen.slice(0, limit + 1)) copies.push(await keep(file));
      return copies;
    } catch (error) {
      // Or they would take the last of the room.
      await Promise.all(copies.map(({ path }) => files.remove(path)));
      throw error;
    }
  },

  async fromCamera() {
    const photo = await showCamera();
    return photo && keep(new File([photo], 'photo.jpg', { type: photo.type }));
  },

  left: async () => [],

  async documents({ mimeType: accept = '', multiple = false, check }) {
    const chosen = await choose({ accept, multiple });
    check?.(chosen);
    return Promise.all(chosen.map(keep));
  },
};

function choose(options: { accept: string; multiple: boolean }): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), options);
  input.type = 'file';
  input.hidden = true;
  // Safari tells only an input that stands in the page.
  document.body.append(input);
  return new Promise<File[]>(resolve => {
    input.onchange = input.oncancel = () => resolve([...(input.files ?? [])]);
    input.click();
  }).finally(() => input.remove());
}

/** What can't be shown is passed on as it is: the caller says that it is no picture. */
async function keepSquare(file: File | undefined): Promise<Picked[]> {
  if (!file) return [];
  const picture = await createImageBitmap(file).catch(() => null);
  if (!picture) return [await keep(file)];
  const square = await showCrop(picture).finally(() => picture.close());
  return square ? [await keep(new File([square], 'square.jpg', { type: square.type }))] : [];
}

/** A chosen file can be read only as long as the page lives, and a failed message is retried later. */
async function keep(file: File): Promise<Picked> {
  const [extension = ''] = /\.[a-z0-9]{1,10}$/i.exec(file.name) ?? [];
  const path = await keepBlob(file, 'picked', extension);
  return { path, name: file.name, size: file.size, mimeType: file.type || undefined };
}

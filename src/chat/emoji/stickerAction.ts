/** Keeps the picture of a message as a sticker. */
import { parseFileContent } from '../../core/messages/content';
import { isHttpUrl } from '../../core/webAddress';
import { showToast } from '../../ui';
import type { DisplayMessage } from '../displayMessage';
import { useStickerStore } from './stickerStore';

/** Not while the picture is still only on this phone: nobody could see it when it is sent. */
export const canBeSticker = (message: DisplayMessage) => isHttpUrl(pictureOf(message));

export const isSticker = (message: DisplayMessage) =>
  useStickerStore.getState().hasSticker(pictureOf(message));

export function keepAsSticker(message: DisplayMessage): void {
  useStickerStore.getState().addSticker(pictureOf(message));
  showToast('已添加到贴图');
}

function pictureOf({ type, content }: DisplayMessage): string {
  if (type === 'image') return parseFileContent(content).url;
  return type === 'sticker' ? content : '';
}

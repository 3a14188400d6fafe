/** Keeping a message of the room, and sending a favourite into it. */
import { rememberUser } from '../../../auth/authStore';
import { ownUserId } from '../../../auth/ownUser';
import { explain } from '../../../core/errors';
import { logWarn } from '../../../core/log';
import { isOnlyOnDevice } from '../../../core/messages/content';
import { FavoritePicker } from '../../../favorites/FavoritePicker';
import type { FavoriteItem } from '../../../favorites/favoriteItem';
import { useFavoriteStore } from '../../../im/favorites/favoriteStore';
import { showAlert } from '../../../platform/dialogs/alert';
import { showToast } from '../../../ui';
import type { DisplayMessage } from '../../displayMessage';
import type { Room } from '../../roomContext';
import { keptBodyOf, parseFavoriteItemToMessage } from './favoriteMessage';

export const isFavorite = ({ id }: DisplayMessage) => useFavoriteStore.getState().isFavorited(id);

export async function keepAsFavorite(message: DisplayMessage, { peer, title }: Room) {
  if (isOnlyOnDevice(message)) return showToast('文件尚未上传完成');
  try {
    await useFavoriteStore.getState().addFavoriteFromMessage({
      id: message.id,
      ...keptBodyOf(message),
      combineId: peer.isGroup ? peer.id : `${ownUserId()}-${peer.id}`,
      sessionType: peer.isGroup ? 1 : 0,
      displayName: title || undefined,
    });
    showToast('已收藏');
  } catch (error) {
    logWarn('[ChatRoom] favorite failed', error);
    showToast(explain(error, '收藏失败'));
  }
}

export function pickFavorite(room: Room): void {
  room.present(close => (
    <FavoritePicker onClose={close} onSelectItem={item => send(item, room, close)} />
  ));
}

function send(item: FavoriteItem, room: Room, closePicker: () => void): void {
  const message = parseFavoriteItemToMessage(item);
  if (!message) return void showAlert('暂不支持', '该收藏类型暂不支持发送');
  // At once: without a network the message waits in the room, and a second tap would send it twice.
  closePicker();
  const isSameUser = rememberUser();
  room.send(message).catch(error => {
    logWarn('[ChatRoom] send favorite failed', error);
    if (isSameUser()) showAlert('发送失败', explain(error, '收藏发送失败，请稍后重试'));
  });
}

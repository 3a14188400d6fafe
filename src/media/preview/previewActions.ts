/** What can be done with the page in view. Each action tells its own outcome; none rejects. */

import { rememberUser } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { pause } from '../../core/async/pause';
import { requirePermission } from '../../core/device/permissions';
import { explainWriteFailure } from '../../core/diskFull';
import { explain } from '../../core/errors';
import { logError } from '../../core/log';
import type { MessageBody } from '../../core/messages/content';
import { openRoute } from '../../core/navigation/navigation';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { useFavoriteStore } from '../../im/favorites/favoriteStore';
import { sendMessage } from '../../im/messages/sendMessage';
import type { Person } from '../../people/person';
import { showAlert } from '../../platform/dialogs/alert';
import { handOver } from '../../platform/sharing/handOver';
import { device } from '../../platform/system/device';
import { FileCacheType } from '../../storage';
import { prepareForwardMessage } from '../forwarding';
import { readCode } from '../scan/readCode';
import { extensionOf, imageExtensionOf, resolveImageMime } from '../upload/mimeTypes';
import { type MediaPreviewItem, remoteUrlOf, resolveMediaPath } from './previewItem';

export async function forwardToFriend(item: MediaPreviewItem, friend: Person): Promise<void> {
  if (!ownUserId()) return showAlert('转发失败', '请先登录');
  const message = asMessage(item);
  if (!message) return;
  const isSameUser = rememberUser();
  try {
    const prepared = await prepareForwardMessage({ ...message, timestamp: item.timestamp });
    if (!prepared) return showAlert('转发失败', '文件已过期，本地没有缓存，无法转发');
    const peer = { id: friend.userId, isGroup: false };
    const { accepted } = sendMessage(peer, { type: item.type, ...prepared });
    if (!getGlobalTCPManager().isLoggedIn) {
      // Its bubble in that conversation tells what becomes of it.
      accepted.catch(() => {});
      return showAlert('提示', `网络恢复后将转发给 ${friend.name}`);
    }
    await accepted;
    showAlert('已发送', `已转发给 ${friend.name}`);
  } catch (error) {
    logError('[MediaPreview] 转发失败', error);
    if (isSameUser()) showAlert('转发失败', explain(error, '消息发送失败，请重试'));
  }
}

export function forwardThroughPicker(item: MediaPreviewItem, closePreview: () => void): void {
  const message = asMessage(item);
  if (!message) return;
  closePreview();
  openRoute('ForwardMessage', {
    messageId: item.sourceMessage?.id ?? `media-${Date.now()}`,
    messageContent: message.content,
    messageType: message.type,
    timestamp: item.timestamp ?? Date.now(),
    extra: message.extra,
  });
}

export async function addFavorite(item: MediaPreviewItem): Promise<void> {
  const message = asMessage(item);
  if (!message) return;
  const source = item.sourceMessage ?? {
    id: `media-${message.content}`,
    combineId: '',
    sessionType: 0,
  };
  try {
    const isNew = await useFavoriteStore
      .getState()
      .addFavoriteFromMessage({ ...source, ...message });
    if (isNew) showAlert('收藏成功', '已添加到收藏');
    else showAlert('提示', '该内容已收藏');
  } catch (error) {
    logError('[MediaPreview] 收藏失败', error);
    showAlert('收藏失败', '请稍后重试');
  }
}

export async function openWithOtherApp(item: MediaPreviewItem, closePreview: () => void) {
  try {
    const path = await localCopyOf(item);
    // The system's viewer takes its place.
    if (device.os === 'ios') closePreview();
    await handOver.open(path, { mimeType: `${item.type}/*`, name: fileNameOf(item) });
  } catch (error) {
    logError('[MediaPreview] 打开失败', error);
    showAlert('打开失败', explainWriteFailure(error, '请稍后重试'));
  }
}

export async function saveToLibrary(item: MediaPreviewItem): Promise<void> {
  try {
    if (!(await mayWriteLibrary(item))) return;
    const path = await localCopyOf(item);
    const save = () => handOver.saveToLibrary(path, { name: fileNameOf(item) });
    let saving = save();
    // An iPhone's library may be busy right after the person has allowed it.
    for (const wait of device.os === 'ios' ? [800, 1000] : []) {
      saving = saving.catch(() => pause(wait).then(save));
    }
    await saving;
    showAlert('保存成功', device.os === 'ios' ? '文件已保存到相册' : '文件已保存到系统相册');
  } catch (error) {
    logError('[MediaPreview] 保存失败', error);
    showAlert('保存失败', explainWriteFailure(error, '请检查相册访问权限或稍后重试'));
  }
}

export async function recognizeQRCode(item: MediaPreviewItem, closePreview: () => void) {
  const initialContent = await readCode(localCopyOf(item));
  if (!initialContent) return;
  closePreview();
  openRoute('Scan', { initialContent });
}

/** Never with a path of this device. Undefined, and said so, while there is no other address. */
function asMessage(item: MediaPreviewItem): MessageBody | undefined {
  const content = remoteUrlOf(item);
  if (!content) {
    showAlert('提示', '文件尚未上传完成');
    return undefined;
  }
  const { type, thumbnailUrl, width, height } = item;
  if (type === 'image') return { type, content, extra: { width, height, thumbnailUrl } };
  const { name, size = 0, mimeType = 'video/mp4', duration = 0 } = item;
  const extra = { fileName: name || 'video.mp4', fileSize: size, mimeType, duration, thumbnailUrl };
  return { type, content, extra };
}

const localCopyOf = ({ uri, type }: MediaPreviewItem) =>
  resolveMediaPath(uri, type === 'video' ? FileCacheType.VIDEO : FileCacheType.IMAGE);

function fileNameOf({ type, uri }: MediaPreviewItem): string {
  const name = uri.replace(/[?#].*/s, '');
  const video = ['.mov', '.webm', '.3gp'].find(known => known === extensionOf(name)) ?? '.mp4';
  return `vey-${Date.now()}${type === 'video' ? video : imageExtensionOf(resolveImageMime(name))}`;
}

async function mayWriteLibrary({ type }: MediaPreviewItem): Promise<boolean> {
  const modern = type === 'video' ? 'READ_MEDIA_VIDEO' : 'READ_MEDIA_IMAGES';
  const permission = device.androidApiLevel < 33 ? 'WRITE_EXTERNAL_STORAGE' : modern;
  return requirePermission([permission], { title: '保存失败', ability: '相册' });
}

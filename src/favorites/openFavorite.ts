import { openCardUrl, openRoute } from '../core/navigation/navigation';
import { HOWEVER_OLD, readInstant } from '../core/time/beijingTime';
import { isHttpUrl } from '../core/webAddress';
import { getMediaKind } from '../media/filePreview/mediaKind';
import type { MediaPreviewItem } from '../media/preview/previewItem';
import { openFoundFile } from '../media/views/openFile';
import {
  type FavoriteItem,
  getMediaFromFavorite,
  linkOf,
  placeOf,
  textOf,
  voiceOf,
} from './favoriteItem';

/** What shows over the list. */
export type Detail =
  | { kind: 'text'; title: string; text: string }
  | { kind: 'voice'; url?: string; seconds: number }
  | { kind: 'note'; item: FavoriteItem }
  | { kind: 'media'; media: MediaPreviewItem };

/** Opens the screen that shows this type, or says what to show here. What lacks its address is text. */
export function openFavorite(item: FavoriteItem): Detail | undefined {
  const { contentType: type, displayTitle } = item;
  const media = getMediaFromFavorite(item);
  const timestamp = readInstant(item.createTime, HOWEVER_OLD);
  switch (type) {
    case 'note':
      return { kind: 'note', item };
    case 'voice':
      return { kind: 'voice', ...voiceOf(item) };
    case 'link': {
      const address = linkOf(item).trim();
      return isHttpUrl(address) ? void openCardUrl(address) : text('链接', address || displayTitle);
    }
    case 'image':
    case 'video': {
      const uri = media?.url || media?.thumbnailUrl;
      if (!uri) return text(type === 'image' ? '图片' : '视频', displayTitle);
      return { kind: 'media', media: { ...media, type, uri, timestamp } };
    }
    case 'file': {
      if (!media?.url) return text('文件', displayTitle);
      const type = getMediaKind(media.mimeType, media.name);
      if (type) return { kind: 'media', media: { ...media, type, uri: media.url, timestamp } };
      return void openFoundFile(media, timestamp);
    }
    case 'location': {
      const place = placeOf(item);
      const isOnMap = place.latitude !== undefined && place.longitude !== undefined;
      return isOnMap ? void openRoute('LocationDetail', place) : text('位置', place.address);
    }
    case 'emoji':
      return text('表情', textOf(item));
    case 'miniprogram':
      return text('小程序', textOf(item));
    default:
      return text('文本', textOf(item));
  }
}

const text = (title: string, text: string): Detail => ({ kind: 'text', title, text });

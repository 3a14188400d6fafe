/** What people see of a favourite. Any phone may have written its content: nothing is relied on. */

import { peerIn } from '../core/ids';
import { parseOrNothing } from '../core/json';
import {
  decodeMsgContent,
  type FileContent,
  hasAnyEmojiMarker,
  parseFileContent,
  stripAllMarkers,
  withSafeAddresses,
} from '../core/messages/content';
import { readMessageExtra } from '../core/messages/extra';
import { asFields, asNumber, asText, asTextList, type Fields } from '../core/read';
import { HOWEVER_OLD, readInstant } from '../core/time/beijingTime';
import { toClockTime } from '../core/time/calendar';
import { isHttpUrl } from '../core/webAddress';
import type { FavoriteRecord } from '../im/favorites/favoriteApi';
import { withoutEmoji, wordsOfCode } from '../im/favorites/favoriteContent';

export interface FavoriteItem extends FavoriteRecord {
  /** The content's members; none when it is unreadable. */
  fields: Fields;
  displayTitle: string;
  displayTime: string;
  sourceLabel?: string;
}

/** Who is known at the moment that a favourite arrives. */
export interface Acquaintances {
  ownId: string;
  groupName(groupId: string): string | undefined;
  friendName(userId: string): string | undefined;
}

export function toFavoriteItem(record: FavoriteRecord, known: Acquaintances): FavoriteItem {
  const stored = asFields(parseOrNothing(record.content));
  const words = wordsOfCode({ type: stored.msgType, content: asText(stored.raw) ?? '' });
  const fields = words ? { ...stored, text: words } : stored;
  return {
    ...record,
    fields,
    displayTitle: getFavoriteDisplayTitle(record, fields),
    displayTime: formatFavoriteTime(record.createTime),
    sourceLabel: sourceLabelOf(asFields(fields.ctx), known),
  };
}

/** Not every server says which message was kept. */
export const isOfUnknownMessage = ({ fields, sourceId }: FavoriteItem) =>
  fields.ctx !== undefined && !sourceId;

/** "今天 09:05" or "3月3日 14:30", by this device's clock. */
export function formatFavoriteTime(createTime: string, now = new Date()): string {
  const instant = readInstant(createTime, HOWEVER_OLD);
  if (!instant) return '';
  const date = new Date(instant);
  const isToday = date.toDateString() === now.toDateString();
  const day = isToday ? '今天' : `${date.getMonth() + 1}月${date.getDate()}日`;
  return `${day} ${toClockTime(date)}`;
}

/** The whole of a text, with its emoji markers. */
export const textOf = ({ fields, displayTitle }: FavoriteItem) =>
  asText(fields.text) ?? asText(fields.raw) ?? displayTitle;

export function copiedTextOf(item: FavoriteItem): string {
  const { contentType, fields, content } = item;
  if (contentType === 'location') return placeOf(item).address;
  const members = ['text', 'raw', 'title', 'content', 'url'];
  const [text = content] = asTextList(members.map(name => fields[name]));
  return hasAnyEmojiMarker(text) ? withoutEmoji(text) || '[表情]' : text;
}

export const linkOf = ({ fields }: FavoriteItem) =>
  asText(fields.url) ?? asText(fields.raw) ?? asText(fields.text) ?? '';

export function getMediaFromFavorite({ contentType, fields }: FavoriteItem): FileContent | null {
  const raw = asText(fields.raw);
  if (!raw || !['image', 'video', 'file'].includes(contentType)) return null;
  return withSafeAddresses(parseFileContent(raw, readMessageExtra(fields.extra)));
}

export const getImageUrlFromFavorite = (item: FavoriteItem) =>
  item.contentType === 'image' ? smallestOf(getMediaFromFavorite(item)) : undefined;

export function thumbnailOf(item: FavoriteItem): string | undefined {
  const media = getMediaFromFavorite(item);
  if (item.contentType === 'video') return media?.thumbnailUrl;
  return media?.mimeType?.startsWith('image/') ? smallestOf(media) : getImageUrlFromFavorite(item);
}

export function voiceOf({ fields }: FavoriteItem): { url?: string; seconds: number } {
  const { content, extra: embedded } = decodeMsgContent(asText(fields.raw) ?? asText(fields.text));
  const duration = asNumber(asFields(fields.extra).duration) ?? embedded?.duration ?? 0;
  return { url: onTheWeb(content), seconds: Math.ceil(duration) };
}

export function placeOf({ fields, displayTitle }: FavoriteItem) {
  const place = { ...fields, ...asFields(fields.extra) };
  return {
    latitude: asNumber(place.latitude),
    longitude: asNumber(place.longitude),
    address: asText(place.address) ?? asText(fields.raw) ?? asText(fields.text) ?? displayTitle,
  };
}

const smallestOf = (picture: FileContent | null) =>
  picture?.thumbnailUrl || picture?.url || undefined;

const onTheWeb = (address = '') => (isHttpUrl(address) ? address : undefined);

function getFavoriteDisplayTitle({ contentType, content }: FavoriteRecord, fields: Fields): string {
  const text = asText(fields.text) ?? asText(fields.raw);
  switch (contentType) {
    case 'note':
      return asText(fields.title) ?? '笔记';
    case 'image':
      return '[图片]';
    case 'video':
      return '[视频]';
    case 'voice':
      return '[语音]';
    case 'location':
      return asText(fields.raw) ?? text ?? '[位置]';
    case 'file':
      return asText(fields.text) ?? asText(fields.name) ?? '[文件]';
    case 'link':
      return asText(fields.title) ?? '[链接]';
    case 'emoji':
      return stripAllMarkers(text ?? '') || '表情';
    default: {
      const words = text ?? asText(fields.title) ?? content;
      return stripAllMarkers(words) || words;
    }
  }
}

function sourceLabelOf(ctx: Fields, known: Acquaintances): string | undefined {
  const combineId = asText(ctx.combineId);
  if (!combineId) return undefined;
  const given = asText(ctx.displayName);
  if (ctx.sessionType === 1) return `来自群聊 ${given ?? known.groupName(combineId) ?? ''}`;
  const peer = peerIn(combineId, known.ownId);
  return `来自 ${given ?? (known.friendName(peer) || peer)}`;
}

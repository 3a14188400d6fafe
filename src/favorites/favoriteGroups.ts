import type { FavoriteItem } from './favoriteItem';

export interface FavoriteGroup {
  key: string;
  label: string;
  /** Every type, when left out: also those that this version does not know. */
  types?: readonly string[];
}

/** In the order of the tabs. */
export const FAVORITE_GROUPS: readonly FavoriteGroup[] = [
  { key: 'all', label: '全部收藏' },
  { key: 'image-video', label: '图片与视频', types: ['image', 'video'] },
  { key: 'file', label: '文件', types: ['file'] },
  { key: 'link', label: '链接', types: ['link'] },
  { key: 'voice', label: '语音', types: ['voice'] },
  { key: 'location', label: '位置', types: ['location'] },
  { key: 'note', label: '笔记', types: ['note'] },
  { key: 'other', label: '其他', types: ['text', 'emoji', 'miniprogram'] },
];

export const getGroupKeyByContentType = (type: string) =>
  FAVORITE_GROUPS.find(({ types }) => types?.includes(type))?.key ?? 'other';

export function inGroup(items: readonly FavoriteItem[], groupKey: string): readonly FavoriteItem[] {
  const types = FAVORITE_GROUPS.find(({ key }) => key === groupKey)?.types;
  return types ? items.filter(({ contentType }) => types.includes(contentType)) : items;
}

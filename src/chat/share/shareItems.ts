/** The files, texts and links of a share: what they are, and how many and how large they may be. */
import { RefusedError } from '../../core/errors';

export const MAX_SHARE_ITEMS = 9;
export const MAX_SHARE_ITEM_BYTES = 200 * 1024 * 1024;
export const MAX_SHARE_TOTAL_BYTES = 500 * 1024 * 1024;
export const MAX_SHARE_TEXT_BYTES = 100 * 1024;

export const MEDIA_KINDS = ['image', 'video', 'file', 'text', 'url'] as const;
export const ITEM_STATUSES = ['pending', 'uploading', 'sent', 'failed'] as const;

export interface IncomingShareItem {
  /** Unique within its task. */
  id: string;
  /** The app's own copy of the file; empty for a text or link. */
  localUri: string;
  displayName: string;
  mimeType: string;
  /** Bytes. */
  size: number;
  mediaKind: (typeof MEDIA_KINDS)[number];
  status: (typeof ITEM_STATUSES)[number];
  /** The text or link. */
  content?: string;
  /** What the system called it. */
  sourceType?: string;
  /** Of the message that carries it, from the first attempt on. */
  messageFingerprint?: string;
  /** Why the last attempt failed. */
  errorMessage?: string;
}

export const isWords = (kind: IncomingShareItem['mediaKind']): kind is 'text' | 'url' =>
  kind === 'text' || kind === 'url';

/** Of the files among them. */
export const totalSize = (items: readonly IncomingShareItem[]) =>
  items.reduce((sum, { mediaKind, size }) => sum + (isWords(mediaKind) ? 0 : size), 0);

/** The items with clean names and their true kinds. Throws a `RefusedError`. */
export function validateIncomingShareItems(
  items: readonly IncomingShareItem[],
): IncomingShareItem[] {
  if (items.length === 0) throw new RefusedError('没有可分享的文件');
  if (items.length > MAX_SHARE_ITEMS) throw new RefusedError('一次最多分享9项');
  if (items.some(item => totalSize([item]) > MAX_SHARE_ITEM_BYTES)) {
    throw new RefusedError('单个文件不能超过200MB');
  }
  if (totalSize(items) > MAX_SHARE_TOTAL_BYTES)
    throw new RefusedError('分享文件总大小不能超过500MB');
  return items.map(item => (isWords(item.mediaKind) ? asWords(item) : asFile(item)));
}

function asWords(item: IncomingShareItem): IncomingShareItem {
  const { content } = item;
  if (!content?.trim()) throw new RefusedError('分享文本不能为空');
  const size = new TextEncoder().encode(content).length;
  if (size > MAX_SHARE_TEXT_BYTES) throw new RefusedError('单条文本不能超过100KB');
  const mediaKind = classifyIncomingShareText(content);
  return { ...item, size, mediaKind, displayName: mediaKind === 'url' ? '链接' : '文本' };
}

function asFile(item: IncomingShareItem): IncomingShareItem {
  const displayName = sanitizeIncomingShareName(item.displayName);
  return { ...item, displayName, mediaKind: classifyIncomingShareItem(item.mimeType, displayName) };
}

export function sanitizeIncomingShareName(name: string): string {
  const last = name.split(/[\\/]/).at(-1) ?? '';
  const clean = [...last]
    .filter(char => char >= ' ' && char !== '\x7f')
    .join('')
    .trim();
  return ['', '.', '..'].includes(clean) ? '未命名文件' : clean;
}

const PICTURES = 'avif bmp gif heic heif jpeg jpg png webp'.split(' ');
const VIDEOS = '3gp avi m4v mkv mov mp4 mpeg mpg webm'.split(' ');

export function classifyIncomingShareItem(
  mimeType: string,
  name: string,
): 'image' | 'video' | 'file' {
  const type = mimeType.trim().toLowerCase();
  if (type.startsWith('image/')) return 'image';
  if (type.startsWith('video/')) return 'video';
  const extension = name.toLowerCase().split('.').at(-1) ?? '';
  if (PICTURES.includes(extension)) return 'image';
  return VIDEOS.includes(extension) ? 'video' : 'file';
}

export const classifyIncomingShareText = (text: string): 'url' | 'text' =>
  /^[a-z][a-z\d+.-]*:\S+$/i.test(text.trim()) ? 'url' : 'text';

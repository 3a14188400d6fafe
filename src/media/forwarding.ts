/**
 * What is done to a file or video before it is forwarded. An expired address is never passed on:
 * the cached copy is uploaded anew, and without one the result is null. A failed upload rejects.
 */
import { parseOrNothing } from '../core/json';
import {
  EXTRA_SEPARATOR,
  type FileContent,
  type MessageBody,
  parseFileContent,
  UNKNOWN_FILE_NAME,
} from '../core/messages/content';
import { type MessageExtra, mapMsgTypeToType } from '../core/messages/kinds';
import { type Fields, isFields } from '../core/read';
import { isHttpUrl } from '../core/webAddress';
import { FileCacheType } from '../storage';
import { withExtension } from '../storage/fileCache/cacheTree';
import { fileCacheManager } from '../storage/fileCache/fileCacheManager';
import { isChatFileExpired } from './expiry';
import { UNKNOWN_TYPE } from './upload/mimeTypes';
import { type ChatUploadResult, uploadChatFile } from './upload/upload';

/** A file or video comes back as it is sent: the bare address, and its fields in the extra. */
export async function prepareForwardMessage(
  { type, content, extra, timestamp }: MessageBody & { timestamp?: number },
  now = Date.now(),
): Promise<{ content: string; extra?: MessageExtra } | null> {
  if (type !== 'file' && type !== 'video') return { content, extra };
  const file = parseFileContent(content, extra);
  const completed = withFileFields(extra, file);
  if (!isHttpUrl(file.url)) return { content, extra: completed };
  if (!isChatFileExpired(timestamp, now)) return { content: file.url, extra: completed };
  const renewed = await renew(file, type);
  return (
    renewed && {
      content: renewed.url,
      extra: completed && { ...completed, ...newThumbnails(completed, renewed) },
    }
  );
}

/** An item of a merged record keeps its form, and is touched only when its file has expired. */
export async function prepareMergeForwardMessage(
  item: { msgType?: number; msgContent?: string | null; ext?: string | null; sendTime?: unknown },
  now = Date.now(),
): Promise<{ msgContent: string | null; ext: string | null } | null> {
  const { msgContent = null, ext = null } = item;
  const type = mapMsgTypeToType(item.msgType);
  if ((type !== 'file' && type !== 'video') || !msgContent) return { msgContent, ext };
  const file = parseFileContent(msgContent, ext);
  if (!isHttpUrl(file.url) || !isChatFileExpired(item.sendTime, now)) return { msgContent, ext };
  const renewed = await renew(file, type);
  return (
    renewed && { msgContent: renewedContent(msgContent, renewed), ext: renewedExt(ext, renewed) }
  );
}

async function renew(file: FileContent, type: 'file' | 'video'): Promise<ChatUploadResult | null> {
  const [kind, usualType] =
    type === 'video' ? [FileCacheType.VIDEO, 'video/mp4'] : [FileCacheType.FILE, UNKNOWN_TYPE];
  const uri = await fileCacheManager.getLocalPath(file.url, kind, false);
  if (!uri) return null;
  const name = withExtension(nameOf(file) ?? 'file', file.url);
  return uploadChatFile({ uri, name, type: file.mimeType ?? usualType });
}

const nameOf = ({ name }: FileContent) => (name === UNKNOWN_FILE_NAME ? undefined : name);

function withFileFields(extra: MessageExtra = {}, file: FileContent): MessageExtra | undefined {
  const { size: fileSize, mimeType, duration, thumbnailUrl } = file;
  const read = { fileName: nameOf(file), fileSize, mimeType, duration, thumbnailUrl };
  const missing = Object.entries(read).filter(([name, value]) => value && !extra[name]);
  const completed = { ...extra, ...Object.fromEntries(missing) };
  return Object.keys(completed).length > 0 ? completed : undefined;
}

/** Only for the fields that are there: a reader takes either. */
function newThumbnails(fields: Fields, { thumbnailUrl }: ChatUploadResult): Fields {
  const names = ['thumbnailUrl', 'coverUrl'].filter(name => typeof fields[name] === 'string');
  return thumbnailUrl ? Object.fromEntries(names.map(name => [name, thumbnailUrl])) : {};
}

function renewedContent(content: string, renewed: ChatUploadResult): string {
  const [head = ''] = content.split(EXTRA_SEPARATOR);
  const tail = content.slice(head.length);
  const value = parseOrNothing(head);
  if (typeof value === 'string') return JSON.stringify(renewed.url) + tail;
  if (!isFields(value)) return renewed.url + tail;
  const name =
    typeof value.fileUrl === 'string' && typeof value.url !== 'string' ? 'fileUrl' : 'url';
  return JSON.stringify({ ...value, [name]: renewed.url, ...newThumbnails(value, renewed) }) + tail;
}

function renewedExt(ext: string | null, renewed: ChatUploadResult): string | null {
  const value = ext && parseOrNothing(ext);
  if (!isFields(value)) return ext;
  const replaced = newThumbnails(value, renewed);
  return Object.keys(replaced).length > 0 ? JSON.stringify({ ...value, ...replaced }) : ext;
}

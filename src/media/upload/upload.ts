/** Files go straight from the device to the object storage, each with credentials of its own. */

import { registerSignOutStep } from '../../auth/signOut';
import { explainWriteFailure } from '../../core/diskFull';
import { RefusedError } from '../../core/errors';
import { commonApi } from '../../im/commonApi';
import type { LocalFile } from '../../platform/network/sendFile.types';
import { files } from '../../platform/storage/files';
import { detectMedia } from '../moderation/detect';
import { LARGEST_OBJECT } from './limits';
import { buildObjectKey, putObjectToOss, StorageError } from './objectStorage';
import { buildChatThumbnailUrl } from './thumbnailUrl';

export type UploadSource = LocalFile;

export interface ChatUploadResult {
  url: string;
  /** Of pictures and videos. */
  thumbnailUrl?: string;
}

type OnProgress = (fraction: number) => void;

const TOO_LARGE = '文件过大，无法上传';

/** One person's stay: what they upload ends with it, or it would be published in the next one's name. */
let stay = new AbortController();
registerSignOutStep('上传', () => {
  stay.abort();
  stay = new AbortController();
});

/** For avatars, posts, evidence. Resolves to the file's address. */
export async function uploadFile(file: UploadSource, onProgress?: OnProgress): Promise<string> {
  const { signal } = stay;
  await checkFile(file);
  return put(file, { isForChat: false, onProgress, signal });
}

/** For everything that is sent into a chat. Rejects with `NsfwRejectedError` what may not be. */
export async function uploadChatFile(
  file: UploadSource,
  onProgress?: OnProgress,
  signal = stay.signal,
): Promise<ChatUploadResult> {
  const { size } = await checkFile(file);
  await detectMedia(file.uri, file.type);
  const url = await put(file, { isForChat: true, onProgress, signal });
  const thumbnailUrl = buildChatThumbnailUrl(url, file.type, file.name, size);
  return { url, ...(thumbnailUrl && { thumbnailUrl }) };
}

export const describeUploadError = (error: unknown): string =>
  error instanceof HopelessUploadError
    ? error.message
    : explainWriteFailure(error, '文件上传失败，请重试');

/** Trying again is of no use; the message says why, on every screen that uploads. */
class HopelessUploadError extends RefusedError {
  override name = 'HopelessUploadError';
}

/** By the storage's own word for the reason. */
const HOPELESS: Partial<Record<string, string>> = {
  RequestTimeTooSkewed: '设备时间不准确，请在系统设置中校准时间后重试',
  EntityTooLarge: TOO_LARGE,
};

async function checkFile({ uri }: UploadSource) {
  const found = await files.stat(uri).catch(() => null);
  if (!found || found.isDirectory) throw new HopelessUploadError('未获取到上传文件');
  // No receiver would take it: an empty download counts as a broken one.
  if (found.size === 0) throw new HopelessUploadError('不能上传空文件');
  // The storage would cut the sender off, which looks like a broken network.
  if (found.size > LARGEST_OBJECT) throw new HopelessUploadError(TOO_LARGE);
  return found;
}

async function put(
  file: UploadSource,
  {
    isForChat,
    onProgress,
    signal,
  }: { isForChat: boolean; onProgress?: OnProgress; signal: AbortSignal },
): Promise<string> {
  const token = await commonApi.getStsToken();
  const { key, contentType } = buildObjectKey(file, isForChat);
  try {
    return await putObjectToOss(token, key, file, contentType, onProgress, signal);
  } catch (error) {
    const reason = error instanceof StorageError && HOPELESS[error.code];
    throw reason ? new HopelessUploadError(reason) : error;
  }
}

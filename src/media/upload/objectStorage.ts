/** How a file is put into the object storage: its key, and one signed request. */

import { hmac } from '@noble/hashes/hmac.js';
import { sha1 } from '@noble/hashes/legacy.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { toDateKeyFromDate } from '../../core/time/calendar';
import type { StsToken } from '../../im/commonApi';
import { sendFile } from '../../platform/network/sendFile';
import { LONGEST_UPLOAD_SILENCE, type LocalFile } from '../../platform/network/sendFile.types';
import { uuid } from '../../platform/system/crypto';
import { extensionOf, imageExtensionOf, storedTypeOf } from './mimeTypes';

/** The storage's refusal. `code` is its own word for the reason, as in "RequestTimeTooSkewed". */
export class StorageError extends Error {
  override name = 'StorageError';
  readonly code: string;

  /** Only the code is kept of the reply: the rest may repeat the signature, and errors are logged. */
  constructor(status: number, reply: string) {
    const code = /<Code>(\w+)<\/Code>/.exec(reply)?.[1] ?? '';
    super(`OSS上传失败: ${status}${code && `: ${code}`}`);
    this.code = code;
  }
}

export function buildObjectKey(
  { name, type }: Omit<LocalFile, 'uri'>,
  isForChat: boolean,
  today = new Date(),
): { key: string; contentType: string } {
  const extension = imageExtensionOf(type) ?? extensionOf(name);
  const day = toDateKeyFromDate(today);
  return {
    key: `${isForChat ? 'chat/' : ''}${day}/${uuid().replaceAll('-', '')}${extension}`,
    contentType: storedTypeOf(extension),
  };
}

/** Resolves to the object's address. Rejects with `StorageError` or `TransferError`. */
export async function putObjectToOss(
  token: StsToken,
  key: string,
  file: LocalFile,
  contentType: string,
  onProgress?: (fraction: number) => void,
  signal?: AbortSignal,
): Promise<string> {
  const url = token.urlPrefix + key;
  const { status, body } = await sendFile(url, file.uri, {
    method: 'PUT',
    headers: signedHeaders(token, key, contentType, new Date()),
    silence: LONGEST_UPLOAD_SILENCE,
    onProgress,
    signal,
  });
  if (status < 200 || status > 299) throw new StorageError(status, body);
  return url;
}

/** The storage's header signature, version 1. */
export function signedHeaders(token: StsToken, key: string, contentType: string, now: Date) {
  const date = now.toUTCString();
  const signed = [
    'PUT',
    '', // no Content-MD5
    contentType,
    date,
    `x-oss-date:${date}`,
    `x-oss-security-token:${token.securityToken}`,
    `/${token.bucket}/${key}`,
  ].join('\n');
  const signature = hmac(sha1, utf8ToBytes(token.accessKeySecret), utf8ToBytes(signed));
  return {
    'Content-Type': contentType,
    'x-oss-date': date,
    'x-oss-security-token': token.securityToken,
    Authorization: `OSS ${token.accessKeyId}:${btoa(String.fromCharCode(...signature))}`,
  };
}

export interface LocalFile {
  uri: string;
  name: string;
  /** The MIME type; may be empty. */
  type: string;
}

interface SendFileOptions {
  method: 'PUT' | 'POST';
  headers?: Record<string, string>;
  /** Milliseconds without progress or a reply after which it is given up. */
  silence: number;
  signal?: AbortSignal;
  /** From 0 to 1. */
  onProgress?(fraction: number): void;
}

/**
 * Streams a file from the disk to a server. Resolves with the reply whatever its status; rejects
 * with `TransferError` when none came.
 */
export type SendFile = (
  url: string,
  path: string,
  options: SendFileOptions,
) => Promise<{ status: number; body: string }>;

/** A small file as the body of an ordinary request, or as the next part of `form`. */
export type FormWithFile = (field: string, file: LocalFile, form?: FormData) => Promise<FormData>;

const MESSAGES = { network: '网络错误，上传失败', timeout: '上传超时', cancelled: '上传已取消' };

export class TransferError extends Error {
  override name = 'TransferError';

  constructor(readonly reason: keyof typeof MESSAGES) {
    super(MESSAGES[reason]);
  }
}

export interface LocalFile {
  uri: string;
  name: string;
  /** The MIME type; may be empty. */
  type: string;
}

/** Milliseconds for which an upload may stand still, or wait for its reply. */
export const LONGEST_UPLOAD_SILENCE = 120_000;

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

type Field = readonly [name: string, value: string | FormFile | null | undefined];

type FormFile = Omit<LocalFile, 'type'> & { type?: string };

/** Its fields are sent in their order; one without a value is left out. */
export class FileForm {
  readonly fields: (readonly [name: string, value: string | FormFile])[];

  constructor(...fields: Field[]) {
    this.fields = fields.flatMap(([name, value]) => (value ? [[name, value]] : []));
  }
}

/** As `SendFile` does with a file. Rejects with another error when the device itself fails. */
export type SendForm = (
  url: string,
  form: FileForm,
  options: SendFileOptions,
) => ReturnType<SendFile>;

const MESSAGES = { network: '网络错误，上传失败', timeout: '上传超时', cancelled: '上传已取消' };

export class TransferError extends Error {
  override name = 'TransferError';

  constructor(readonly reason: keyof typeof MESSAGES) {
    super(MESSAGES[reason]);
  }
}

/** What may be uploaded at once, and what things may be called. The service holds to the same. */

export interface CloudUploadFile {
  /** A path of `files`. */
  uri: string;
  name: string;
  /** Bytes; 0 where the picker doesn't tell. */
  size: number;
  type?: string;
}

const MB = 1024 * 1024;
export const MOST_FILES = 10;
export const LARGEST_UPLOAD = 500 * MB;
const LARGEST_FILE = 200 * MB;
export const LONGEST_NAME = 200;

type Sized = readonly { size: number }[];

/** In words for the person; nothing when all limits are kept. */
export function brokenLimitOf(files: Sized): string | undefined {
  if (files.length > MOST_FILES) return '一次最多上传10个文件';
  if (totalOf(files) > LARGEST_UPLOAD) return '单次上传总大小不能超过500MB';
  return files.some(({ size }) => size > LARGEST_FILE) ? '单个文件不能超过200MB' : undefined;
}

const totalOf = (files: Sized) => files.reduce((sum, { size }) => sum + size, 0);

/** Milliseconds for which a download may stand still. */
export const LONGEST_SILENCE = 30_000;

/**
 * A path is one of the three directories and names, joined by slashes, with or without "file://".
 * Writing makes the directories on the way and replaces the file that was there.
 */
export interface FileSystem {
  documentDirectory: string;
  cacheDirectory: string;
  temporaryDirectory: string;
  exists(path: string): Promise<boolean>;
  makeDirectory(path: string): Promise<void>;
  stat(path: string): Promise<{ size: number; modifiedAt: number; isDirectory: boolean }>;
  list(path: string): Promise<string[]>;
  readText(path: string): Promise<string>;
  writeText(path: string, text: string): Promise<void>;
  readBase64(path: string): Promise<string>;
  writeBase64(path: string, data: string): Promise<void>;
  readBytes(path: string): Promise<Uint8Array>;
  writeBytes(path: string, data: Uint8Array): Promise<void>;
  /** Shorter where the file ends. */
  readSlice(path: string, offset: number, length: number): Promise<Uint8Array<ArrayBuffer>>;
  /** For a file that comes piece by piece. Whatever happens, close it. */
  openWriter(path: string): Promise<FileWriter>;
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** A file, or a directory with all that is in it. Nothing happens when there is neither. */
  remove(path: string): Promise<void>;
  /** Rejects when the server refuses, or the transfer breaks or falls silent; then there is no file. */
  download(
    url: string,
    path: string,
    options?: {
      headers?: Record<string, string>;
      signal?: AbortSignal;
      onProgress?: (received: number, total: number) => void;
    },
  ): Promise<void>;
  freeSpace(): Promise<number>;
  /** An address for a picture, video or sound view. Call `release` when the view is gone. */
  show(path: string, mimeType?: string): Promise<{ uri: string; release(): void }>;
}

export interface FileWriter {
  write(bytes: Uint8Array<ArrayBuffer>): Promise<void>;
  close(): Promise<void>;
}

import { Directory, File, Paths } from 'expo-file-system';
import { uuid } from '../system/crypto';
import type { FileSystem } from './files.types';

const pathOf = ({ uri }: Directory) => uri.replace(/\/$/, '');

export const files: FileSystem = {
  documentDirectory: pathOf(Paths.document),
  cacheDirectory: pathOf(Paths.cache),
  temporaryDirectory: `${pathOf(Paths.cache)}/temporary`,

  exists: async path => Paths.info(path).exists,
  async makeDirectory(path) {
    new Directory(path).create({ intermediates: true, idempotent: true });
  },
  async stat(path) {
    const { exists, isDirectory } = Paths.info(path);
    if (!exists) throw new Error(`No such file: ${path}`);
    if (isDirectory) return { size: 0, modifiedAt: 0, isDirectory };
    const { size, lastModified } = new File(path);
    return { size, modifiedAt: lastModified ?? 0, isDirectory: false };
  },
  list: async path => new Directory(path).list().map(({ name }) => name),

  readText: path => new File(path).text(),
  writeText: async (path, text) => target(path).write(text),
  readBase64: path => new File(path).base64(),
  writeBase64: async (path, data) => target(path).write(data, { encoding: 'base64' }),
  readBytes: path => new File(path).bytes(),
  writeBytes: async (path, data) => target(path).write(data),

  copy: async (from, to) => new File(from).copy(target(to), { overwrite: true }),
  move: async (from, to) => new File(from).move(target(to), { overwrite: true }),
  async remove(path) {
    const { exists, isDirectory } = Paths.info(path);
    if (exists) (isDirectory ? new Directory(path) : new File(path)).delete();
  },

  async download(url, path, { headers, signal, onProgress } = {}) {
    const part = target(`${files.temporaryDirectory}/${uuid()}`);
    try {
      await File.downloadFileAsync(url, part, {
        headers,
        signal,
        onProgress: progress => onProgress?.(progress.bytesWritten, progress.totalBytes),
      });
      await part.move(target(path), { overwrite: true });
    } catch (error) {
      if (part.exists) part.delete();
      throw error;
    }
  },
  freeSpace: async () => Paths.availableDiskSpace,
  show: async path => ({ uri: path, release: () => {} }),
};

/** A file to be written, in a directory that exists by then. */
function target(path: string): File {
  const file = new File(path);
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  return file;
}

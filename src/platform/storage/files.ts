import { Directory, File, Paths } from 'expo-file-system';
import { watchForSilence } from '../network/silence';
import { uuid } from '../system/crypto';
import { download } from './download';
import { type FileSystem, LONGEST_SILENCE } from './files.types';
import { PART_EXTENSION, toFileUri } from './paths';

const pathOf = ({ uri }: Directory) => uri.replace(/\/$/, '');

export const files: FileSystem = {
  documentDirectory: pathOf(Paths.document),
  cacheDirectory: pathOf(Paths.cache),
  temporaryDirectory: `${pathOf(Paths.cache)}/temporary`,

  exists: async path => infoOf(path).exists,
  async makeDirectory(path) {
    directoryAt(path).create({ intermediates: true, idempotent: true });
  },
  async stat(path) {
    const { exists, isDirectory } = infoOf(path);
    if (!exists) throw new Error(`No such file: ${path}`);
    if (isDirectory) return { size: 0, modifiedAt: 0, isDirectory };
    const { size, lastModified } = fileAt(path);
    return { size, modifiedAt: lastModified ?? 0, isDirectory: false };
  },
  list: async path =>
    directoryAt(path)
      .list()
      .map(({ name }) => name),

  readText: path => fileAt(path).text(),
  writeText: async (path, text) => target(path).write(text),
  readBase64: path => fileAt(path).base64(),
  writeBase64: async (path, data) => target(path).write(data, { encoding: 'base64' }),
  readBytes: path => fileAt(path).bytes(),
  writeBytes: async (path, data) => target(path).write(data),
  async readSlice(path, offset, length) {
    const handle = fileAt(path).open();
    try {
      handle.offset = offset;
      return await handle.readBytes(length);
    } finally {
      handle.close();
    }
  },
  async openWriter(path) {
    const file = target(path);
    file.create({ overwrite: true });
    const handle = file.open();
    return { write: async bytes => handle.writeBytes(bytes), close: async () => handle.close() };
  },

  copy: async (from, to) => fileAt(from).copy(target(to), { overwrite: true }),
  move: async (from, to) => fileAt(from).move(target(to), { overwrite: true }),
  async remove(path) {
    const { exists, isDirectory } = infoOf(path);
    if (exists) (isDirectory ? directoryAt(path) : fileAt(path)).delete();
  },

  async download(url, path, { headers, signal, onProgress } = {}) {
    const part = target(`${files.temporaryDirectory}/${uuid()}${PART_EXTENSION}`);
    const watch = watchForSilence(LONGEST_SILENCE, signal);
    try {
      await download(escaped(url), part, {
        headers,
        signal: watch.signal,
        onProgress({ bytesWritten, totalBytes }) {
          watch.moved();
          onProgress?.(bytesWritten, totalBytes);
        },
      });
      await part.move(target(path), { overwrite: true });
    } catch (error) {
      if (part.exists) part.delete();
      throw error;
    } finally {
      watch.stop();
    }
  },
  freeSpace: async () => Paths.availableDiskSpace,
  show: async path => ({ uri: toFileUri(path), release: () => {} }),
};

/** Some put a file's name into its address as it is. Android fetches none with a blank in it. */
const escaped = (url: string) => encodeURI(url).replace(/%25(?=[\da-f]{2})/gi, '%');

const fileAt = (path: string) => new File(toFileUri(path));
const directoryAt = (path: string) => new Directory(toFileUri(path));
/** Joining escapes blanks and Chinese, as the other two do by themselves. */
const infoOf = (path: string) => Paths.info(Paths.join(toFileUri(path)));

/** A file to be written, in a directory that exists by then. */
function target(path: string): File {
  const file = fileAt(path);
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  return file;
}

/** Files in the browser's private file system: other pages and the person's folders can't see them. */
import { watchForSilence } from '../network/silence';
import { type FileSystem, LONGEST_SILENCE } from './files.types';
import { PART_EXTENSION, toPlainPath } from './paths';

export const files: FileSystem = {
  documentDirectory: '/documents',
  cacheDirectory: '/caches',
  temporaryDirectory: '/temporary',

  exists: async path => (await find(path)) !== null,
  async makeDirectory(path) {
    await directoryAt(path, { create: true });
  },
  async stat(path) {
    const found = await find(path);
    if (!found) throw new Error(`No such file: ${path}`);
    if (found.kind === 'directory') return { size: 0, modifiedAt: 0, isDirectory: true };
    const { size, lastModified } = await found.getFile();
    return { size, modifiedAt: lastModified, isDirectory: false };
  },
  list: async path => Array.fromAsync((await directoryAt(path)).keys()),

  readText: async path => (await blobOf(path)).text(),
  writeText: (path, text) => write(path, text),
  async readBase64(path) {
    const address = await dataUrlOf(await blobOf(path));
    return address.slice(address.indexOf(',') + 1);
  },
  writeBase64: (path, data) =>
    write(
      path,
      Uint8Array.from(atob(data), char => char.charCodeAt(0)),
    ),
  readBytes: async path => new Uint8Array(await (await blobOf(path)).arrayBuffer()),
  writeBytes: (path, data) => write(path, new Uint8Array(data)),
  async readSlice(path, offset, length) {
    const slice = (await blobOf(path)).slice(offset, offset + length);
    return new Uint8Array(await slice.arrayBuffer());
  },
  openWriter: async path => (await fileAt(path, { create: true })).createWritable(),

  copy: async (from, to) => write(to, await blobOf(from)),
  async move(from, to) {
    const file = (await fileAt(from)) as MovableFile;
    const { parent, name } = split(to);
    await file.move(await directoryAt(parent, { create: true }), name);
  },
  async remove(path) {
    const { parent, name } = split(path);
    if (await find(path)) await (await directoryAt(parent)).removeEntry(name, { recursive: true });
  },

  async download(url, path, { headers, signal, onProgress } = {}) {
    const watch = watchForSilence(LONGEST_SILENCE, signal);
    try {
      const reply = await fetch(url, { headers, signal: watch.signal });
      if (!reply.ok || !reply.body) throw new Error(`HTTP ${reply.status}`);
      const total = Number(reply.headers.get('Content-Length') ?? -1);
      let received = 0;
      const counter = new TransformStream<Uint8Array, Uint8Array>({
        transform(chunk, passed) {
          watch.moved();
          received += chunk.length;
          onProgress?.(received, total);
          passed.enqueue(chunk);
        },
      });
      await save(path, reply.body.pipeThrough(counter), watch.signal);
    } finally {
      watch.stop();
    }
  },
  async freeSpace() {
    const { quota = 0, usage = 0 } = await navigator.storage.estimate();
    return quota - usage;
  },
  async show(path, mimeType) {
    const file = await blobOf(path);
    const uri = URL.createObjectURL(file.slice(0, file.size, mimeType ?? file.type));
    return { uri, release: () => URL.revokeObjectURL(uri) };
  },
};

/** Every browser has it, TypeScript's list of types not yet. */
interface MovableFile extends FileSystemFileHandle {
  move(directory: FileSystemDirectoryHandle, name: string): Promise<void>;
}

function split(path: string): { parent: string; name: string } {
  const at = path.lastIndexOf('/');
  return { parent: path.slice(0, Math.max(0, at)), name: path.slice(at + 1) };
}

async function directoryAt(path: string, options?: FileSystemGetDirectoryOptions) {
  let directory = await navigator.storage.getDirectory();
  for (const name of toPlainPath(path).split('/').filter(Boolean)) {
    directory = await directory.getDirectoryHandle(name, options);
  }
  return directory;
}

async function fileAt(path: string, options?: FileSystemGetFileOptions) {
  const { parent, name } = split(path);
  return (await directoryAt(parent, options)).getFileHandle(name, options);
}

async function find(
  path: string,
): Promise<FileSystemFileHandle | FileSystemDirectoryHandle | null> {
  try {
    return await fileAt(path);
  } catch (error) {
    const { name } = error as DOMException;
    if (name === 'TypeMismatchError') return directoryAt(path);
    if (name === 'NotFoundError') return null;
    throw error;
  }
}

/** For the other browser halves: nothing of the file is read before it is needed. */
export const blobOf = async (path: string) => (await fileAt(path)).getFile();

export const saveBlob = (path: string, blob: Blob) => save(path, blob.stream());

const write = (path: string, data: BlobPart) => saveBlob(path, new Blob([data]));

/** Under its name there is never a part of a file. */
async function save(path: string, content: ReadableStream, signal?: AbortSignal): Promise<void> {
  const part = `${files.temporaryDirectory}/${crypto.randomUUID()}${PART_EXTENSION}`;
  try {
    const file = await fileAt(part, { create: true });
    await content.pipeTo(await file.createWritable(), { signal });
    await files.move(part, path);
  } catch (error) {
    await files.remove(part);
    throw error;
  }
}

function dataUrlOf(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

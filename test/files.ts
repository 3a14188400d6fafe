/** For the tests of both halves of the file module: uses it and tells what it saw. */
import type { FileSystem } from '../src/platform/storage/files.types';

export async function useFiles(files: FileSystem) {
  const photos = `${files.cacheDirectory}/photos`;
  const [one, two] = [`${photos}/one`, `${photos}/deep/二 号`];
  await files.writeText(one, 'old');
  await files.writeText(one, '你好');
  await files.copy(one, two);
  await files.writeBytes(two, new Uint8Array([1, 2, 255]));
  const base64 = await files.readBase64(two);
  await files.writeBase64(two, 'AAE=');
  const names = (await files.list(photos)).sort();
  const bytes = [...(await files.readBytes(two))];
  await files.move(two, one);
  const { size, isDirectory } = await files.stat(one);
  const seen = { base64, names, bytes, size, isDirectory, isMoved: !(await files.exists(two)) };

  await files.remove(photos);
  await files.remove(photos);
  const isGone = !(await files.exists(one));
  return { ...seen, isGone, text: await files.readText(one).catch(() => 'no such file') };
}

export const WHAT_FILES_DO = {
  base64: 'AQL/',
  names: ['deep', 'one'],
  bytes: [0, 1],
  size: 2,
  isDirectory: false,
  isMoved: true,
  isGone: true,
  text: 'no such file',
};

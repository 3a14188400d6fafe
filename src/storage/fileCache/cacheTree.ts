/** Where cached files lie and what they are called. All paths here are plain ones. */
import { isVideoFile } from '../../core/messages/content';
import { twoDigits } from '../../core/time/calendar';
import { files } from '../../platform/storage/files';
import { safeFileName, toPlainPath } from '../../platform/storage/paths';
import { FileCacheType } from './fileCacheDAO';

/** plugins/backup.js names it too. */
export const CACHE_ROOT = `${toPlainPath(files.documentDirectory)}/VeyAppCache`;
const THUMBNAIL_DIRECTORY = `${CACHE_ROOT}/thumbnails`;
/** For what is still arriving. */
export const STAGING_DIRECTORY = `${CACHE_ROOT}/temp`;

const FOLDERS: Record<FileCacheType, string> = {
  [FileCacheType.IMAGE]: 'images',
  [FileCacheType.VOICE]: 'voices',
  [FileCacheType.VIDEO]: 'videos',
  [FileCacheType.FILE]: 'files',
  [FileCacheType.AVATAR]: 'avatars',
};

export const cacheDirectoryOf = (kind: FileCacheType) =>
  `${CACHE_ROOT}/${FOLDERS[kind] ?? FOLDERS[FileCacheType.FILE]}`;

export const CACHE_DIRECTORIES = [
  ...Object.values(FOLDERS).map(folder => `${CACHE_ROOT}/${folder}`),
  THUMBNAIL_DIRECTORY,
  STAGING_DIRECTORY,
];

export const thumbnailPathOf = (url: string) => `${THUMBNAIL_DIRECTORY}/${hashUrl(url)}_thumb.jpg`;

/**
 * For a download without a name of its own. The storage makes a video's cover at the video's address:
 * under that extension Android would look for a film in it, and show nothing.
 */
export function hashedPathOf(url: string, kind: FileCacheType): string {
  const extension = getExtensionFromUrl(url);
  const isCover = kind === FileCacheType.IMAGE && isVideoFile(undefined, extension);
  return `${cacheDirectoryOf(kind)}/${hashUrl(url)}${isCover ? '.jpg' : extension}`;
}

const EXTENSION = /\.[a-z0-9]{1,16}$/i;

/** A phone tells by the end of a file's name what it is, and the sender may have left that out. */
export const withExtension = (name: string, url: string) =>
  EXTENSION.test(name) ? name : name + getExtensionFromUrl(url);

/** "report.pdf", "report(1).pdf" and so on, in the folder of the month. The name is the sender's. */
export function* namedPathsOf(name: string, kind: FileCacheType, today: Date): Generator<string> {
  const month = `${today.getFullYear()}-${twoDigits(today.getMonth() + 1)}`;
  const extension = EXTENSION.exec(name)?.[0] ?? '';
  const stem = safeFileName(name.slice(0, name.length - extension.length));
  for (let count = 0; ; count += 1) {
    yield `${cacheDirectoryOf(kind)}/${month}/${stem}${count > 0 ? `(${count})` : ''}${extension}`;
  }
}

export function getExtensionFromUrl(url: string): string {
  const path = url.replace(/^[a-z][a-z0-9+.-]*:\/\/[^/?#]*/i, '').replace(/[?#].*/s, '');
  return EXTENSION.exec(path)?.[0].toLowerCase() ?? '';
}

/** cyrb53 with all its 64 bits, as 16 hexadecimal digits. */
export function hashUrl(text: string): string {
  let [one, two] = [0xdeadbeef, 0x41c6ce57];
  for (let at = 0; at < text.length; at += 1) {
    one = Math.imul(one ^ text.charCodeAt(at), 2654435761);
    two = Math.imul(two ^ text.charCodeAt(at), 1597334677);
  }
  const mix = (a: number, b: number) =>
    Math.imul(a ^ (a >>> 16), 2246822507) ^ Math.imul(b ^ (b >>> 13), 3266489909);
  const first = mix(one, two);
  return [first, mix(two, first)].map(word => (word >>> 0).toString(16).padStart(8, '0')).join('');
}

/** Anything else may be somebody's only original, in the gallery for one. */
export function isOwnFile(path: string): boolean {
  const own = [files.documentDirectory, files.cacheDirectory, files.temporaryDirectory];
  return (
    !path.split('/').includes('..') &&
    own.some(directory => path.startsWith(`${toPlainPath(directory)}/`))
  );
}

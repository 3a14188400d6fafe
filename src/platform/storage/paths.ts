/** A file on this device goes by a plain path or by the same path as a URI. `files` takes both. */
const SCHEME = 'file://';

export const isLocalFile = (address: string) =>
  address.startsWith(SCHEME) || address.startsWith('/');

export const toFileUri = (path: string) => (path.startsWith('/') ? SCHEME + path : path);

export const toPlainPath = (path: string) =>
  path.startsWith(SCHEME) ? path.slice(SCHEME.length) : path;

/** Ends the name of a file that is still being written. */
export const PART_EXTENSION = '.part';

/** File systems take 255 bytes for a name, and a character may need four. */
const LONGEST_STEM = 56;

/**
 * What somebody has called a thing, to begin a file's name with. Beside what file systems refuse goes
 * what a URI can't hold: paths are also used as such.
 */
export function safeFileName(name: string): string {
  const harmless = name.replace(/[/\\:*?"<>|#%^[\]\p{Cc}]/gu, '_').replace(/^[.\s]+/, '');
  return [...harmless].slice(0, LONGEST_STEM).join('').trim() || 'file';
}

/** A file on this device goes by a plain path or by the same path as a URI. `files` takes both. */
const SCHEME = 'file://';

export const isLocalFile = (address: string) =>
  address.startsWith(SCHEME) || address.startsWith('/');

export const toFileUri = (path: string) => (path.startsWith('/') ? SCHEME + path : path);

export const toPlainPath = (path: string) =>
  path.startsWith(SCHEME) ? path.slice(SCHEME.length) : path;

/** Ends the name of a file that is still being written. */
export const PART_EXTENSION = '.part';

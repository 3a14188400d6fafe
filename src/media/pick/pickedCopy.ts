import { files } from '../../platform/storage/files';
import { toPlainPath } from '../../platform/storage/paths';

/**
 * Deletes what a picker or the recorder made, once nothing needs it. Any other file stays: it is a
 * share's, or the person's own. Never rejects.
 */
export async function discardPickedCopy(uri: string): Promise<void> {
  const path = toPlainPath(uri);
  const isCopy = path.startsWith(`${toPlainPath(files.cacheDirectory)}/`) && !path.includes('/../');
  if (isCopy) await files.remove(path).catch(() => {});
}

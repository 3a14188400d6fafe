import { files } from '../storage/files';
import type { HandOver } from './handOver.types';

/** Milliseconds that the browser has to begin the download. */
const PATIENCE = 60_000;

export const handOver: HandOver = { open: download, share: download, saveToLibrary: download };

/** Never opened in a tab: a page among the files would run with the app's origin. */
async function download(path: string, { name }: { name?: string }): Promise<void> {
  const { uri, release } = await files.show(path, 'application/octet-stream');
  const link = document.createElement('a');
  link.href = uri;
  link.download = name || path.slice(path.lastIndexOf('/') + 1);
  link.click();
  setTimeout(release, PATIENCE);
}

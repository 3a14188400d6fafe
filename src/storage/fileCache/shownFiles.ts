/**
 * Addresses under which views show local files. A browser needs a moment to make one, so the latest
 * are kept: a row that scrolls back into view has its picture in its first frame.
 */
import { useEffect, useState } from 'react';
import { files } from '../../platform/storage/files';
import { isLocalFile, toPlainPath } from '../../platform/storage/paths';

const KEPT = 300;

interface Shown {
  opening: Promise<{ uri: string; release(): void }>;
  uri?: string;
  views: number;
}

/** The least recently used first. */
const shown = new Map<string, Shown>();

/**
 * What a picture, video or sound view can take: undefined while it is being made, null when the
 * file is not there. Any other address is given back as it is.
 */
export function useShownUri(address: string | undefined, mimeType?: string) {
  const path = address && isLocalFile(address) ? toPlainPath(address) : undefined;
  const [opened, setOpened] = useState<{ path: string; uri: string | null }>();
  useEffect(() => {
    if (!path) return;
    let isLive = true;
    const entry = take(path, mimeType);
    entry.opening.then(
      ({ uri }) => isLive && setOpened({ path, uri }),
      () => isLive && setOpened({ path, uri: null }),
    );
    return () => {
      isLive = false;
      entry.views -= 1;
    };
  }, [path, mimeType]);
  if (!path) return address;
  return opened?.path === path ? opened.uri : shown.get(path)?.uri;
}

/** Another file lies under the path now. */
export function forgetShown(path: string): void {
  const entry = shown.get(path);
  shown.delete(path);
  if (entry?.views === 0) {
    entry.opening.then(
      ({ release }) => release(),
      () => {},
    );
  }
}

function take(path: string, mimeType: string | undefined): Shown {
  const entry = shown.get(path) ?? open(path, mimeType);
  entry.views += 1;
  shown.delete(path);
  shown.set(path, entry);
  for (const [oldest, { views }] of shown) {
    if (shown.size <= KEPT) break;
    if (views === 0) forgetShown(oldest);
  }
  return entry;
}

function open(path: string, mimeType: string | undefined): Shown {
  const entry: Shown = { opening: files.show(path, mimeType), views: 0 };
  entry.opening.then(
    ({ uri }) => {
      entry.uri = uri;
    },
    () => shown.delete(path),
  );
  return entry;
}

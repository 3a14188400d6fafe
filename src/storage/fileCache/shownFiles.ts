/**
 * Addresses under which views show local files. A browser needs a moment to make one, so the latest
 * are kept: a row that scrolls back into view has its picture in its first frame.
 */
import { useEffect, useState } from 'react';
import { showSmall } from '../../platform/media/smallPicture';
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
export function useShownUri(
  address: string | undefined,
  { mimeType, isSmall = false }: { mimeType?: string; isSmall?: boolean } = {},
) {
  const path = address && isLocalFile(address) ? toPlainPath(address) : undefined;
  const key = path && keyOf(path, isSmall);
  const [opened, setOpened] = useState<{ key: string; uri: string | null }>();
  useEffect(() => {
    if (!path || !key) return;
    let isLive = true;
    const entry = take(key, () => (isSmall ? showSmall(path) : files.show(path, mimeType)));
    entry.opening.then(
      ({ uri }) => isLive && setOpened({ key, uri }),
      () => isLive && setOpened({ key, uri: null }),
    );
    return () => {
      isLive = false;
      entry.views -= 1;
      if (entry.views === 0 && shown.get(key) !== entry) release(entry);
    };
  }, [path, key, mimeType, isSmall]);
  if (!key) return address;
  return opened?.key === key ? opened.uri : shown.get(key)?.uri;
}

/** Another file lies under the path now. What shows the old one keeps it to its end. */
export function forgetShown(path: string): void {
  for (const isSmall of [false, true]) forget(keyOf(path, isSmall));
}

const keyOf = (path: string, isSmall: boolean) => (isSmall ? `small ${path}` : path);

function forget(key: string): void {
  const entry = shown.get(key);
  shown.delete(key);
  if (entry?.views === 0) release(entry);
}

function release({ opening }: Shown): void {
  opening.then(
    file => file.release(),
    () => {},
  );
}

function take(key: string, show: () => Shown['opening']): Shown {
  const entry = shown.get(key) ?? open(key, show);
  entry.views += 1;
  shown.delete(key);
  shown.set(key, entry);
  for (const [oldest, { views }] of shown) {
    if (shown.size <= KEPT) break;
    if (views === 0) forget(oldest);
  }
  return entry;
}

function open(key: string, show: () => Shown['opening']): Shown {
  const entry: Shown = { opening: show(), views: 0 };
  entry.opening.then(
    ({ uri }) => {
      entry.uri = uri;
    },
    () => shown.delete(key),
  );
  return entry;
}

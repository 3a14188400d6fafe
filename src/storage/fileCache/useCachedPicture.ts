import { useEffect, useState } from 'react';
import { DownloadStatus, FileCacheType } from './fileCacheDAO';
import { useShownUri } from './shownFiles';
import { useFileCache } from './useFileCache';

interface Options {
  kind?: FileCacheType;
  /** The cache's thumbnail will do. */
  isSmall?: boolean;
  /** The same picture in full: its copy does where there is none of this one. */
  original?: string;
  /** Neither looked up nor downloaded. */
  noCache?: boolean;
}

/**
 * What an `Image` shows of a local or remote picture: its copy if there is one, else the address
 * itself while the cache fetches it. A source stays until it fails, so that nothing flickers when
 * the copy arrives. `uri` is undefined for the moment that the cache needs to answer. After a gap of
 * the network it fetches again what has failed.
 */
export function useCachedPicture(
  address: string,
  { kind = FileCacheType.IMAGE, isSmall = false, original, noCache = false }: Options = {},
): { uri: string | undefined; hasFailed: boolean; isFetching: boolean; onError(): void } {
  const own = useFileCache(noCache ? undefined : address, kind);
  const full = useFileCache(original === address ? undefined : original, kind, false);
  const cacheResolved = own.cacheResolved && full.cacheResolved;
  const [failed, setFailed] = useState<readonly string[]>([]);
  const [chosen, setChosen] = useState<{ address: string; source: string | undefined }>();

  const copies = [own, full].flatMap(({ thumbPath, localPath }) => [
    isSmall ? thumbPath : null,
    localPath,
  ]);
  const best = [...copies, address]
    .filter(candidate => candidate !== null)
    .find(candidate => candidate !== '' && !failed.includes(candidate));
  const kept = chosen?.address === address ? chosen.source : undefined;
  const source = kept && !failed.includes(kept) ? kept : cacheResolved ? best : undefined;
  if (source !== kept) setChosen({ address, source });

  const isThumbnail = source === own.thumbPath || source === full.thumbPath;
  const uri = useShownUri(source, { isSmall: isSmall && !isThumbnail });
  useEffect(() => {
    if (uri === null && source) setFailed(sources => [...sources, source]);
  }, [uri, source]);

  return {
    uri: uri ?? undefined,
    hasFailed: cacheResolved && source === undefined,
    isFetching: own.isWaiting || own.downloadStatus === DownloadStatus.DOWNLOADING,
    onError: () => source && setFailed(sources => [...sources, source]),
  };
}

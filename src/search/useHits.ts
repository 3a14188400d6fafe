import { keepPreviousData, type QueryKey, useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { coalesced } from '../core/async/coalesced';
import { oneAtATime } from '../core/async/oneAtATime';
import { RefusedError } from '../core/errors';
import { syncEmitter } from '../core/events';
import { logError } from '../core/log';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import { messageDAO, sqliteService } from '../storage';
import type { HitPage } from './findHits';

const inTurn = oneAtATime();

/**
 * The pages of one search. Each key has its own answer, so a slow search never shows for a newer
 * one; until that has answered, what was shown stays.
 */
export function useHits<Item extends { id: string }>(
  key: QueryKey,
  findPage: (page: number) => Promise<HitPage<Item>>,
  logTag = 'Search error:',
) {
  const query = useInfiniteQuery({
    queryKey: ['search', ...key],
    queryFn: ({ pageParam, signal }) =>
      inTurn(async () => {
        // Nobody waits for it any more, and a search holds up everything else that is stored.
        signal.throwIfAborted();
        await sqliteService.ensureOpen();
        return findPage(pageParam);
      }).catch(error => {
        if (signal.aborted) throw error;
        return report(logTag, error);
      }),
    initialPageParam: 1,
    getNextPageParam: (last, pages) => (last.hasMore ? pages.length + 1 : undefined),
    placeholderData: keepPreviousData,
    // The database is the cache.
    staleTime: 0,
    gcTime: 0,
  });

  // A hit may be deleted in its chat, or recalled while it is shown.
  const { refetch } = query;
  useRefetchOnFocus(query);
  const dropRecalled = useEffectEvent(async () => {
    const ids = query.data?.pages.flatMap(({ data }) => data.map(({ id }) => id)) ?? [];
    if ((await messageDAO.getRecalledFingerprints(ids)).size > 0) await refetch();
  });
  useEffect(() => {
    const drop = () => dropRecalled().catch(error => logError('Search error:', error));
    return syncEmitter.on('messagesChanged', coalesced(drop));
  }, []);
  useEffect(() => syncEmitter.on('messageWithdrawn', () => void refetch()), [refetch]);

  // On a new phone, what is looked for may still be on its way. Hits that are being read are left as they are.
  const isEmpty = !query.data?.pages[0]?.data.length;
  useEffect(
    () => (isEmpty ? syncEmitter.on('sessionsChanged', coalesced(refetch)) : undefined),
    [isEmpty, refetch],
  );
  return query;
}

/** As a refusal: the network is not to blame, and asking again at once changes nothing. */
function report(logTag: string, error: unknown): never {
  logError(logTag, error);
  throw new RefusedError('搜索失败，请重试');
}

import { keepPreviousData, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { pagedQuery } from '../../core/query/pagedQuery';
import { type Filter, groupSquareApi, PAGE_SIZE } from './groupSquareApi';

export const groupSquareKeys = {
  all: ['groupSquare'],
  batch: (filter: Filter, excluded: readonly string[]) => [
    'groupSquare',
    'batch',
    filter,
    excluded,
  ],
  lists: () => ['groupSquare', 'list'],
  list: (filter: Filter) => [...groupSquareKeys.lists(), filter],
  details: () => ['groupSquare', 'detail'],
  detail: (groupId: string) => [...groupSquareKeys.details(), groupId],
  mines: () => ['groupSquare', 'mine'],
  mine: (groupId: string) => [...groupSquareKeys.mines(), groupId],
};

/** One batch of groups after the other. None is offered twice until the filter changes. */
export function useGroupSquare({ sort = 'recommend', joinMode }: Partial<Filter>) {
  const filterKey = `${sort}|${joinMode}`;
  const [seen, setSeen] = useState<{ filterKey: string; ids: string[] }>({ filterKey, ids: [] });
  if (seen.filterKey !== filterKey) setSeen({ filterKey, ids: [] });
  const excludeIds = seen.filterKey === filterKey ? seen.ids : [];

  const query = useInfiniteQuery({
    ...pagedQuery(
      groupSquareKeys.batch({ sort, joinMode }, excludeIds),
      page => groupSquareApi.list({ sort, joinMode, excludeIds, ...page }),
      PAGE_SIZE,
    ),
    // The next batch takes the last one's place without a gap; another filter's would mislead.
    placeholderData: excludeIds.length > 0 ? keepPreviousData : undefined,
    gcTime: 0,
  });
  const pages = query.data?.pages;
  const byId = new Map(pages?.flatMap(({ data }) => data).map(group => [group.groupId, group]));

  return {
    query,
    /** Undefined until there is a reply. */
    batch: pages && [...byId.values()],
    exhausted: query.isSuccess && !query.isPlaceholderData && !query.hasNextPage,
    refresh() {
      if (!pages) void query.refetch();
      else setSeen({ filterKey, ids: [...new Set([...excludeIds, ...byId.keys()])] });
    },
    loadMore: () => void query.fetchNextPage({ cancelRefetch: false }),
  };
}

export const useGroupSquareList = ({ enabled = true, ...filter }: Filter & { enabled?: boolean }) =>
  useInfiniteQuery({
    ...pagedQuery(
      groupSquareKeys.list(filter),
      page => groupSquareApi.list({ ...filter, ...page }),
      PAGE_SIZE,
    ),
    enabled,
  });

export const useGroupSquareDetail = (groupId: string) =>
  useQuery({
    queryKey: groupSquareKeys.detail(groupId),
    queryFn: () => groupSquareApi.detail(groupId),
    // An application may have been accepted, or the group left, since the last visit.
    staleTime: 0,
  });

export const useGroupSquareMine = (groupId: string) =>
  useQuery({
    queryKey: groupSquareKeys.mine(groupId),
    queryFn: () => groupSquareApi.mine(groupId),
    // The form is filled once, so never from an earlier visit.
    gcTime: 0,
  });

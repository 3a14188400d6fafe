import { infiniteQueryOptions, type QueryKey } from '@tanstack/react-query';

export interface PageRequest {
  pageNo: number;
  pageSize: number;
}

/** For the server's numbered pages: they count from 1, and a short one is the last. */
export const pagedQuery = <Page extends { data: readonly unknown[] }>(
  queryKey: QueryKey,
  fetchPage: (page: PageRequest) => Promise<Page>,
  pageSize = 20,
) =>
  infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam: pageNo }) => fetchPage({ pageNo, pageSize }),
    initialPageParam: 1,
    getNextPageParam: (last, pages) => (last.data.length < pageSize ? undefined : pages.length + 1),
  });

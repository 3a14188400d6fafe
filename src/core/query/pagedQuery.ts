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

/** For a server that tells how many there are: its pages may be shorter than was asked for. */
export function nextByTotal(
  last: { data: readonly unknown[]; total: number },
  pages: readonly { data: readonly unknown[] }[],
): number | undefined {
  const loaded = pages.reduce((sum, page) => sum + page.data.length, 0);
  return last.data.length > 0 && loaded < last.total ? pages.length + 1 : undefined;
}

import { infiniteQueryOptions, type QueryKey } from '@tanstack/react-query';

export interface PageRequest {
  pageNo: number;
  pageSize: number;
}

interface Page {
  data: readonly unknown[];
  /** Of all pages. */
  total?: number;
}

/** For the server's numbered pages, which count from 1. */
export const pagedQuery = <Answer extends Page>(
  queryKey: QueryKey,
  fetchPage: (page: PageRequest) => Promise<Answer>,
  pageSize = 20,
) =>
  infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam: pageNo }) => fetchPage({ pageNo, pageSize }),
    initialPageParam: 1,
    // A short one is the last, unless the server tells that there are more.
    getNextPageParam: (last, pages) =>
      last.total || last.data.length < pageSize ? nextByTotal(last, pages) : pages.length + 1,
  });

/** A server may give shorter pages than it is asked for. */
export function nextByTotal({ data, total = 0 }: Page, pages: readonly Page[]): number | undefined {
  const loaded = pages.reduce((sum, page) => sum + page.data.length, 0);
  return data.length > 0 && loaded < total ? pages.length + 1 : undefined;
}

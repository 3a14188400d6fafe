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

export const USUAL_PAGE = 20;

/** For the server's numbered pages, which count from 1. */
export const pagedQuery = <Answer extends Page>(
  queryKey: QueryKey,
  fetchPage: (page: PageRequest) => Promise<Answer>,
  pageSize = USUAL_PAGE,
) =>
  infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam: pageNo }) => fetchPage({ pageNo, pageSize }),
    initialPageParam: 1,
    getNextPageParam(last, pages) {
      if (last.total) return nextByTotal(last, pages);
      // Where the server doesn't tell how many there are, a short page is the last.
      return last.data.length < pageSize ? undefined : pages.length + 1;
    },
  });

/** A server may give shorter pages than it is asked for. */
function nextByTotal({ data, total = 0 }: Page, pages: readonly Page[]): number | undefined {
  const loaded = pages.reduce((sum, page) => sum + page.data.length, 0);
  return data.length > 0 && loaded < total ? pages.length + 1 : undefined;
}

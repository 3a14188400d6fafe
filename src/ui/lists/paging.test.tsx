import { QueryClient, QueryClientProvider, useInfiniteQuery } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { paging } from './paging';

test('a list whose end is reached while it refreshes goes on afterwards, once', async () => {
  const client = new QueryClient();
  const asked: number[] = [];
  let answer = Promise.resolve();
  const { result } = await renderHook(
    () => {
      const query = useInfiniteQuery({
        queryKey: ['pages'],
        queryFn: ({ pageParam }) => {
          asked.push(pageParam);
          return answer.then(() => pageParam);
        },
        initialPageParam: 1,
        getNextPageParam: page => page + 1,
      });
      return { ...query, pages: query.data?.pages, list: paging(query) };
    },
    {
      wrapper: ({ children }: PropsWithChildren) => (
        <QueryClientProvider client={client}>{children}</QueryClientProvider>
      ),
    },
  );
  await waitFor(() => expect(result.current.pages).toEqual([1]));

  const refresh = Promise.withResolvers<void>();
  answer = refresh.promise;
  await act(async () => void result.current.refetch());
  await waitFor(() => expect(result.current.isRefetching).toBe(true));
  await act(async () => {
    // A short list tells it twice.
    const { onContentSizeChange, onEndReached } = result.current.list;
    onContentSizeChange(400, 300);
    void onEndReached?.();
  });
  refresh.resolve();
  await waitFor(() => expect(result.current.pages).toEqual([1, 2]));
  expect(asked).toEqual([1, 1, 2]);
  client.clear();
});

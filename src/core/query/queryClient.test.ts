import { queryClient } from './queryClient';

test('what was changed while an answer was on its way holds', async () => {
  const queryKey = ['list'];
  let kept = ['a', 'b'];
  const read = () => {
    const list = kept;
    return new Promise<string[]>(resolve => setTimeout(resolve, 5, list));
  };
  await queryClient.fetchQuery({ queryKey, queryFn: read });
  const refetch = queryClient.refetchQueries({ queryKey });

  kept = ['b'];
  queryClient.setQueryData(queryKey, kept);
  await refetch;
  while (queryClient.isFetching()) await new Promise(resolve => setTimeout(resolve, 5));
  expect(queryClient.getQueryData(queryKey)).toEqual(['b']);
  queryClient.clear();
});

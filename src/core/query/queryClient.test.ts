import { QueryObserver } from '@tanstack/react-query';
import type { ReachabilityState } from '../../platform/network/reachability.types';
import { RefusedError } from '../errors';
import { syncEmitter } from '../events';
import { followNetwork, queryClient } from './queryClient';

let mockNetwork = (_: ReachabilityState) => {};
jest.mock('../../platform/network/reachability', () => ({
  reachability: {
    subscribe(listener: typeof mockNetwork) {
      mockNetwork = listener;
    },
  },
}));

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

test('what failed without a network comes by itself once a phone has one again', async () => {
  let isConnected = false;
  const queryFn = async () => {
    if (!isConnected) throw new Error('no network');
    return 'the answer';
  };
  queryClient.mount();
  followNetwork();
  const report = () => mockNetwork({ isConnected, isInternetReachable: isConnected });
  report();
  const screen = new QueryObserver(queryClient, { queryKey: ['screen'], queryFn, retry: false });
  const close = screen.subscribe(() => {});
  while (!screen.getCurrentResult().isError) await new Promise(resolve => setTimeout(resolve, 5));

  isConnected = true;
  report();
  while (!screen.getCurrentResult().isSuccess) {
    await new Promise(resolve => setTimeout(resolve, 5));
  }
  expect(screen.getCurrentResult().data).toBe('the answer');
  close();
  queryClient.unmount();
  queryClient.clear();
});

test('what failed on a network that led nowhere comes once the server is reached, a refusal does not', async () => {
  const answers = { form: jest.fn(), refused: jest.fn() };
  answers.form.mockRejectedValueOnce(new Error('no reply')).mockResolvedValue('the answer');
  answers.refused.mockRejectedValue(new RefusedError('no'));
  const screens = Object.entries(answers).map(([name, queryFn]) => {
    const options = { queryKey: [name], queryFn, retry: false, refetchOnReconnect: false };
    return new QueryObserver(queryClient, options);
  });
  const closings = screens.map(screen => screen.subscribe(() => {}));
  while (queryClient.isFetching()) await new Promise(resolve => setTimeout(resolve, 5));

  syncEmitter.emit('backOnline');
  syncEmitter.emit('backOnline');
  while (queryClient.isFetching()) await new Promise(resolve => setTimeout(resolve, 5));
  expect(screens.map(screen => screen.getCurrentResult().data)).toEqual(['the answer', undefined]);
  expect(Object.values(answers).map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
  for (const close of closings) close();
  queryClient.clear();
});

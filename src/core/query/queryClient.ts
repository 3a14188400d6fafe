/** The one cache of server data. It is emptied whenever the account changes. */

import { onlineManager, type Query, QueryClient } from '@tanstack/react-query';
import { reachability } from '../../platform/network/reachability';
import { isRefusal } from '../errors';
import { syncEmitter } from '../events';
import { MINUTE } from '../time/durations';

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      retry: (failures, error) => failures < 2 && !isRefusal(error),
      staleTime: 5 * MINUTE,
      gcTime: 10 * MINUTE,
      // Without a network a request fails, so that the screen can say it, instead of waiting for one.
      networkMode: 'always',
      refetchOnReconnect: true,
    },
    mutations: { networkMode: 'always' },
  },
});

/** For what others, or this account's other phones, change too: what is there shows, and is asked for again. */
export const ALWAYS_STALE = { staleTime: 0 };

syncEmitter.on('accountChanged', () => queryClient.clear());

/** A phone doesn't tell the cache by itself that the network is back. Returns the end. */
export const followNetwork = () =>
  reachability.subscribe(({ isConnected }) => onlineManager.setOnline(isConnected !== false));

onlineManager.subscribe(isOnline => void (isOnline && syncEmitter.emit('backOnline')));

/** In a tunnel or a hotel a phone has a network that leads nowhere, and tells nothing when it does again. */
syncEmitter.on('backOnline', () => {
  const predicate = ({ state }: Query) => state.status === 'error' && !isRefusal(state.error);
  void queryClient.refetchQueries({ type: 'active', predicate }, { cancelRefetch: false });
});

/**
 * What is written into the cache has just been changed. An answer that is on its way meanwhile may
 * not know of it: it is dropped, and asked for again.
 */
queryClient.getQueryCache().subscribe(event => {
  const isChange =
    event.type === 'updated' && event.action.type === 'success' && event.action.manual;
  if (!isChange || event.query.state.fetchStatus === 'idle') return;
  void queryClient.refetchQueries({ queryKey: event.query.queryKey, exact: true });
});

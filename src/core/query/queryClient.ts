/** The one cache of server data. It is emptied whenever the account changes. */

import { QueryClient } from '@tanstack/react-query';
import { RefusedError } from '../errors';
import { syncEmitter } from '../events';
import { MINUTE } from '../time/durations';

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      // Asking again changes no refusal.
      retry: (failures, error) => failures < 2 && !(error instanceof RefusedError),
      staleTime: 5 * MINUTE,
      gcTime: 10 * MINUTE,
      // Without a network a request fails, so that the screen can say it, instead of waiting for one.
      networkMode: 'always',
      refetchOnReconnect: true,
    },
    mutations: { networkMode: 'always' },
  },
});

syncEmitter.on('accountChanged', () => queryClient.clear());

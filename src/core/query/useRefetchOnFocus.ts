import { useFocusEffect } from '@react-navigation/native';
import type { RefetchOptions } from '@tanstack/react-query';
import { useCallback, useEffectEvent } from 'react';
import { onReturnToForeground } from '../device/foreground';
import { onNewDay } from '../device/today';

interface Query {
  /** A query that is switched off, or is kept for a while, says no. */
  isStale?: boolean;
  refetch(options: RefetchOptions): unknown;
}

/**
 * Asks again whenever the screen shows, and while it does, at each return to the app and with each
 * new day. A fetch that is under way is joined, not repeated.
 */
export function useRefetchOnFocus(...queries: Query[]): void {
  const ask = useEffectEvent(() => {
    for (const { isStale = true, refetch } of queries) {
      if (isStale) void refetch({ cancelRefetch: false });
    }
  });
  useFocusEffect(
    useCallback(() => {
      ask();
      const ends = [onReturnToForeground(ask), onNewDay(ask)];
      return () => {
        for (const end of ends) end();
      };
    }, []),
  );
}

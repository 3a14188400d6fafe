import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { logWarn } from '../core/log';
import { useFriendStore } from '../im/people/friendStore';
import { refreshFriendApplyCount, refreshFriends } from '../im/people/friendSync';

/** Brings the friends up to date whenever they are behind while the screen shows. */
export function useFreshFriends() {
  const needsRefresh = useFriendStore(state => state.needsRefresh);
  const [hasFailed, setHasFailed] = useState(false);

  const refresh = useCallback(async () => {
    setHasFailed(false);
    refreshFriendApplyCount().catch(error => logWarn('Load friend apply count error:', error));
    const isFresh = await refreshFriends();
    setHasFailed(!isFresh);
    return isFresh;
  }, []);

  useFocusEffect(
    useCallback(() => {
      if (needsRefresh) void refresh();
    }, [needsRefresh, refresh]),
  );

  // Somebody else may have brought it up to date since it failed here.
  const state = !needsRefresh ? 'loaded' : hasFailed ? 'failed' : 'loading';
  return { state, refresh } as const;
}

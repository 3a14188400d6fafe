import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';
import type { Reachability } from './reachability.types';

export const reachability: Reachability = {
  subscribe(listener) {
    const report = (state: { isConnected?: boolean; isInternetReachable?: boolean }) =>
      listener({
        isConnected: state.isConnected ?? null,
        isInternetReachable: state.isInternetReachable ?? null,
      });
    const subscription = addNetworkStateListener(report);
    getNetworkStateAsync().then(report, () => {});
    return () => subscription.remove();
  },
};

/*
 * Passes the system's network state on to one listener, with null where a value is undefined.
 */
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';
import type { Reachability } from './reachability.types';

export const reachability: Reachability = {
  subscribe(listener) {
    const report = (state: NetworkState) =>
      listener({
        isConnected: state.isConnected ?? null,
        isInternetReachable: state.isInternetReachable ?? null,
        type: state.type,
      });
    const subscription = addNetworkStateListener(report);
    // Changes are listened for before the present state is asked. If asking fails, the listener
    // just waits for the next change.
    getNetworkStateAsync().then(report, () => {});
    return () => subscription.remove();
  },
};

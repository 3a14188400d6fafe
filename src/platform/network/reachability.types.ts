import type { Unsubscribe } from '../unsubscribe';

export interface ReachabilityState {
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
}

export interface Reachability {
  /** Hears the present state at once, then each change. */
  subscribe(listener: (state: ReachabilityState) => void): Unsubscribe;
}

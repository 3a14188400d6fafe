import type { Unsubscribe } from '../unsubscribe';

export interface ReachabilityState {
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
  /** Such as "WIFI" and "CELLULAR". Missing where nobody tells. */
  type?: string;
}

export interface Reachability {
  /** Hears the present state at once, then each change. */
  subscribe(listener: (state: ReachabilityState) => void): Unsubscribe;
}

/*
 * Reports the browser's single online flag as both connection and reachability, at once and at
 * each change, until the returned function removes both handlers.
 */
import type { Reachability } from './reachability.types';

export const reachability: Reachability = {
  subscribe(listener) {
    const report = () =>
      listener({ isConnected: navigator.onLine, isInternetReachable: navigator.onLine });
    window.addEventListener('online', report);
    window.addEventListener('offline', report);
    report();
    return () => {
      window.removeEventListener('online', report);
      window.removeEventListener('offline', report);
    };
  },
};

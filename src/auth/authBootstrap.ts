/** What the session needs while the app runs: a check at start, company data, a valid token on return. */

import { useEffect } from 'react';
import { onReturnToForeground } from '../core/device/foreground';
import { useAuthStore } from './authStore';
import { authSessionManager } from './sessionManager';
import { keepTellingSignOuts } from './untoldSignOuts';
import { fetchSaaSToken } from './workspace/workspace';

/** For the root component. */
export function useAuthBootstrap(): void {
  const hasHydrated = useAuthStore(state => state._hasHydrated);
  const isSignedIn = useAuthStore(state => state._hasHydrated && state.isAuthenticated);
  const username = useAuthStore(state => state.user?.username);

  useEffect(() => {
    if (hasHydrated) authSessionManager.bootstrap();
  }, [hasHydrated]);

  useEffect(keepTellingSignOuts, []);

  useEffect(() => {
    if (isSignedIn && username) fetchSaaSToken({ force: true });
  }, [isSignedIn, username]);

  useEffect(() => onReturnToForeground(checkToken), []);
}

/** A session that turns out to be ended is cleared; anything else is tried again when needed. */
const checkToken = () => authSessionManager.getValidAccessToken().catch(() => {});

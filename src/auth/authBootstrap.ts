/** What the session needs while the app runs: a check at start, company data, a valid token on return. */

import { useEffect } from 'react';
import { logWarn } from '../core/log';
import { appActivity } from '../platform/system/activity';
import { useAuthStore } from './authStore';
import { authSessionManager } from './sessionManager';
import { keepTellingSignOuts } from './untoldSignOuts';
import { fetchSaaSToken } from './workspace/workspace';

const signInTasks = new Set<() => Promise<void>>();

/** For higher floors: runs for each session, be it found at start or new. A failure is logged. */
export function registerSignInTask(task: () => Promise<void>): void {
  signInTasks.add(task);
}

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

  useEffect(() => {
    if (!isSignedIn) return;
    for (const task of signInTasks) {
      task().catch(error => logWarn('[useAuthBootstrap] Failed to load account data:', error));
    }
  }, [isSignedIn]);

  useEffect(() => {
    let previous = appActivity.current();
    return appActivity.subscribe(state => {
      const isBack = state === 'active' && previous !== 'active';
      previous = state;
      // An ended session has been cleared by then; anything else is tried again when needed.
      if (isBack) authSessionManager.getValidAccessToken().catch(() => {});
    });
  }, []);
}

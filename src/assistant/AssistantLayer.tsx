/** Follows the screen in front, and fetches the assistant's code at the first that it works on. */
import { useEffect, useState } from 'react';
import { logWarn } from '../core/log';
import {
  getCurrentRouteSnapshot,
  subscribeNavigationReady,
  subscribeNavigationState,
} from '../core/navigation/navigation';
import { type AssistantRoute, resolveAssistantRoute } from './assistantRoute';

const load = () => import('./overlay/FloatingAIAssistant');

export function AssistantLayer() {
  const [route, setRoute] = useState<AssistantRoute | null>(null);
  const [code, setCode] = useState<Awaited<ReturnType<typeof load>>>();

  useEffect(() => {
    const follow = () => setRoute(resolveAssistantRoute(getCurrentRouteSnapshot()));
    follow();
    const ends = [subscribeNavigationReady(follow), subscribeNavigationState(follow)];
    return () => {
      for (const end of ends) end();
    };
  }, []);

  // After a failure the next screen tries again.
  useEffect(() => {
    if (route && !code) load().then(setCode, error => logWarn('[Assistant] Not loaded:', error));
  }, [route, code]);

  return code ? <code.FloatingAIAssistant route={route} /> : null;
}

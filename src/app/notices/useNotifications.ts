/** Ties push notifications to the app: starts them after consent, opens what was tapped. */
import { useEffect } from 'react';
import { APP_CONFIG } from '../../core/config';
import { hasPrivacyConsent, subscribeToPrivacyConsent } from '../../core/device/privacyConsent';
import { pushService } from '../../core/device/push';
import { logDebug, logWarn } from '../../core/log';
import { openRouteWhenReady } from '../../core/navigation/navigation';
import { closeDialogs } from '../../platform/dialogs/turns';
import { pushTarget } from './pushTarget';

export function useNotifications() {
  useEffect(() => {
    let isRunning = true;
    const start = async () => {
      try {
        if (!(await hasPrivacyConsent()) || !isRunning) return;
        if (!(await pushService.initialize(APP_CONFIG.push))) {
          logDebug('[useNotifications] JPush not available');
        }
      } catch (error) {
        logWarn('[useNotifications] Failed to check privacy consent:', error);
      }
    };
    start();
    const unsubscribe = subscribeToPrivacyConsent(start);
    return () => {
      isRunning = false;
      unsubscribe();
    };
  }, []);

  useEffect(() => {
    const open = (type: string) => (data: object) => {
      const target = pushTarget({ type, ...data });
      if (target) void closeDialogs().then(() => openRouteWhenReady(target.name, target.params));
    };
    const handlers = {
      navigateToChat: open('chat'),
      navigateToTask: open('task'),
      navigateToSchedule: open('schedule'),
    };
    // They stay: Android may close the window and keep the app, and a tap then comes before the next one.
    for (const [name, handler] of Object.entries(handlers)) {
      pushService.registerHandler(name, handler);
    }
  }, []);

  return {
    getPushToken: () => pushService.getRegistrationId(),
    onPushMessage: pushService.addListener,
    clearNotifications: pushService.clearNotifications,
    setBadge: pushService.setBadge,
  };
}

import { atTime } from '../system/atTime';
import type { LocalNotification, LocalNotifications } from './localNotifications.types';

/** Milliseconds. Whoever wakes the computer later than this would be told what is over. */
const TOO_LATE = 120_000;

/** Where no system keeps the time, the app does. */
export function timedNotifications(
  show: (notification: LocalNotification) => void,
): LocalNotifications {
  const waiting = new Map<string, () => void>();
  const remove = (messageID: string) => waiting.get(messageID)?.();
  return {
    outlastApp: false,
    remove,
    add(notification) {
      const due = Number(notification.broadcastTime);
      const fire = () => Date.now() - due < TOO_LATE && show(notification);
      remove(notification.messageID);
      waiting.set(notification.messageID, atTime(due, fire));
    },
  };
}

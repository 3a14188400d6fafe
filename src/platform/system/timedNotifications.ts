import type { LocalNotification, LocalNotifications } from './localNotifications.types';

/** Milliseconds. A timer that slept for longer would announce what is over. */
const TOO_LATE = 120_000;

/** Where no system keeps the time, the app's own timers do. */
export function timedNotifications(
  show: (notification: LocalNotification) => void,
): LocalNotifications {
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  const remove = (messageID: string) => clearTimeout(timers.get(messageID));
  return {
    outlastApp: false,
    remove,
    add(notification) {
      const due = Number(notification.broadcastTime);
      const fire = () => Date.now() - due < TOO_LATE && show(notification);
      remove(notification.messageID);
      timers.set(notification.messageID, setTimeout(fire, due - Date.now()));
    },
  };
}

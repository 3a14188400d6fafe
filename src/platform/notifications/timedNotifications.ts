import type { LocalNotification, LocalNotifications } from './localNotifications.types';

/** Milliseconds. A timer that slept for longer would announce what is over. */
const TOO_LATE = 120_000;
/** A timer that is set for longer, some 25 days, fires at once. */
const LONGEST_WAIT = 2 ** 31 - 1;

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
      if (due - Date.now() > LONGEST_WAIT) return;
      timers.set(notification.messageID, setTimeout(fire, due - Date.now()));
    },
  };
}

/**
 * In a browser the service that serves the page is the push vendor: it names this phone and pushes
 * over a WebSocket. A push shows as a system notification where the person allowed it.
 */
import type { PushNotificationEvent, PushSdk } from './push.types';

const ID = 'push-registration-id';
const STOPPED = 'push-stopped';
const FIRST_RETRY = 1000;
const LAST_RETRY = 60_000;
const OPEN_TIMEOUT = 10_000;

type ConnectListener = Parameters<PushSdk['addConnectEventListener']>[0];
type NotificationListener = Parameters<PushSdk['addNotificationListener']>[0];
const connectListeners = new Set<ConnectListener>();
const notificationListeners = new Set<NotificationListener>();
const shown = new Map<string, Notification>();
let isStarted = false;

/** The service pushes notifications to people: nothing to a tag, and nothing for the app itself. */
const nothingToDo = () => {};

export const pushSdk: PushSdk = {
  init() {
    if (!isStarted) connect(FIRST_RETRY);
    isStarted = true;
  },
  setBackgroundEnable: () => {},
  // The permissions ask for this one too.
  requestPermission: () => {},
  getRegistrationID: callback => callback({ registerID: localStorage.getItem(ID) ?? '' }),
  addConnectEventListener: callback => connectListeners.add(callback),
  addNotificationListener: callback => notificationListeners.add(callback),
  addCustomMessageListener: nothingToDo,
  removeListener(callback) {
    connectListeners.delete(callback as ConnectListener);
    notificationListeners.delete(callback as NotificationListener);
  },
  updateTags: nothingToDo,
  addTags: nothingToDo,
  deleteTag: nothingToDo,
  deleteTags: nothingToDo,
  clearAllNotifications() {
    for (const notification of shown.values()) notification.close();
    shown.clear();
  },
  isNotificationEnabled: callback => callback(isAllowed()),
  stopPush: () => localStorage.setItem(STOPPED, 'true'),
  resumePush: () => localStorage.removeItem(STOPPED),
  getPushStatus: callback => callback({ isStopped: localStorage.getItem(STOPPED) !== null }),
  setBadge: ({ badge }) => {
    navigator.setAppBadge?.(badge).catch(() => {});
  },
};

function connect(retryAfter: number): void {
  const known = localStorage.getItem(ID);
  const query = known ? `?registrationId=${encodeURIComponent(known)}` : '';
  const socket = new WebSocket(`${location.origin.replace(/^http/, 'ws')}/push${query}`);
  let next = retryAfter;
  // A browser opens one socket to a service at a time: the chat's would wait behind this one for
  // minutes when the network swallows the answer.
  const timeout = setTimeout(() => socket.close(), OPEN_TIMEOUT);
  socket.onopen = () => clearTimeout(timeout);
  socket.onmessage = ({ data }) => {
    next = FIRST_RETRY;
    const message = JSON.parse(data);
    if (message.registrationId) {
      localStorage.setItem(ID, message.registrationId);
      for (const listener of connectListeners) listener({ connectEnable: true });
    }
    if (message.notification) {
      arrive(message.notification);
      announce(message.notification, 'notificationArrived');
    }
  };
  socket.onclose = () => {
    clearTimeout(timeout);
    setTimeout(connect, next, Math.min(next * 2, LAST_RETRY));
  };
}

/** Not every phone's browser has notifications. */
const isAllowed = () => globalThis.Notification?.permission === 'granted';

/** Returns whether it shows. */
export function arrive(event: PushNotificationEvent): boolean {
  if (!isAllowed() || localStorage.getItem(STOPPED)) return false;
  const tag = event.extras?.conversationId ?? event.messageID;
  const notification = create(event.title ?? '新消息', { body: event.content ?? '', tag });
  if (!notification) return false;
  shown.set(tag, notification);
  notification.onclick = () => {
    window.focus();
    notification.close();
    announce(event, 'notificationOpened');
  };
  return true;
}

/** A phone's browser may allow notifications, and yet let no page make one. */
function create(title: string, options: NotificationOptions): Notification | undefined {
  try {
    return new Notification(title, options);
  } catch {
    return undefined;
  }
}

function announce(event: PushNotificationEvent, notificationEventType: string): void {
  for (const listener of notificationListeners) listener({ ...event, notificationEventType });
}

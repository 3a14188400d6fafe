/**
 * In a browser the service that serves the page is the push vendor: it names this phone and pushes
 * over a WebSocket. A push shows as a system notification where the person allowed it.
 */
import type { PushNotificationEvent, PushSdk } from './types';

const ID = 'push-registration-id';
const FIRST_RETRY = 1000;
const LAST_RETRY = 60_000;

type Listener = (event: never) => void;
const connectListeners = new Set<Listener>();
const notificationListeners = new Set<Listener>();
const customMessageListeners = new Set<Listener>();

let socket: WebSocket | undefined;
let isStopped = false;

export const pushSdk: PushSdk = {
  init: () => connect(FIRST_RETRY),
  setBackgroundEnable: () => {},
  requestPermission: () => {
    Notification.requestPermission().catch(() => {});
  },
  getRegistrationID: callback => callback({ registerID: localStorage.getItem(ID) ?? '' }),
  addConnectEventListener: callback => connectListeners.add(callback),
  addNotificationListener: callback => notificationListeners.add(callback),
  addCustomMessageListener: callback => customMessageListeners.add(callback),
  removeListener: callback => {
    for (const listeners of [connectListeners, notificationListeners, customMessageListeners]) {
      listeners.delete(callback);
    }
  },
  // The service pushes to accounts, not to groups of phones.
  updateTags: () => {},
  addTags: () => {},
  deleteTag: () => {},
  deleteTags: () => {},
  isNotificationEnabled: callback => callback(Notification.permission === 'granted'),
  setBadge: ({ badge }) => {
    navigator.setAppBadge?.(badge).catch(() => {});
  },
  clearAllNotifications: () => {
    for (const notification of shown) notification.close();
    shown.clear();
  },
  stopPush: () => {
    isStopped = true;
    socket?.close();
  },
  resumePush: () => {
    isStopped = false;
    connect(FIRST_RETRY);
  },
  getPushStatus: callback => callback({ isStopped }),
};

function connect(retryAfter: number): void {
  if (socket || isStopped) return;
  const known = localStorage.getItem(ID);
  const query = known ? `?registrationId=${encodeURIComponent(known)}` : '';
  const current = new WebSocket(`${location.origin.replace(/^http/, 'ws')}/push${query}`);
  socket = current;
  let next = retryAfter;
  current.onmessage = ({ data }) => {
    next = FIRST_RETRY;
    const message = JSON.parse(data);
    if (message.registrationId) {
      localStorage.setItem(ID, message.registrationId);
      tell(connectListeners, { connectEnable: true });
    }
    if (message.notification) arrive(message.notification);
  };
  current.onclose = () => {
    socket = undefined;
    setTimeout(connect, next, Math.min(next * 2, LAST_RETRY));
  };
}

const shown = new Set<Notification>();

function arrive(event: PushNotificationEvent): void {
  tell(notificationListeners, { ...event, notificationEventType: 'notificationArrived' });
  if (Notification.permission !== 'granted') return;
  const notification = new Notification(event.title ?? '新消息', {
    body: event.content ?? '',
    tag: event.extras?.conversationId ?? event.messageID,
  });
  shown.add(notification);
  notification.onclose = () => shown.delete(notification);
  notification.onclick = () => {
    window.focus();
    notification.close();
    tell(notificationListeners, { ...event, notificationEventType: 'notificationOpened' });
  };
}

function tell(listeners: Set<Listener>, event: unknown): void {
  for (const listener of [...listeners]) listener(event as never);
}

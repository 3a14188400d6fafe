/** Push notifications: starts the vendor's service once, knows this device's registration id, passes taps on. */
import { device } from '../platform/device';
import { permissions } from '../platform/permissions';
import { pushSdk } from '../platform/push';
import type { PushNotificationEvent, Unsubscribe } from '../platform/types';
import { logError, logWarn } from './log';

const POLL_INTERVAL = 1_000;
/** Sign-in and sign-out wait for the registration id, so nobody may wait longer than this. */
const ID_TIMEOUT = 15_000;
const DEFAULT_TITLE = '新消息';
/** From here on Android asks the user before it shows notifications. */
const ANDROID_13 = 33;

export interface PushMessage {
  messageId: string;
  title: string;
  content: string;
  extras: Record<string, string>;
}

export interface PushSettings {
  appKey: string;
  channel: string;
  production: boolean;
}

export class PushNotificationService {
  private starting: Promise<boolean> | null = null;
  private registrationId = '';
  /** Set while the first registration id is awaited. */
  private askForId: (() => void) | null = null;
  private readonly listeners = new Set<(message: PushMessage) => void>();
  private readonly tapHandlers = new Map<string, (data: object) => void>();
  /** Numbers the tag operations, as the vendor asks. */
  private sequence = 0;

  /** Starts once per process; a failure is final. A device without registration id counts as started. */
  initialize(settings: PushSettings): Promise<boolean> {
    this.starting ??= this.start(settings);
    return this.starting;
  }

  /** Empty when there is none (yet). */
  async getRegistrationId(): Promise<string> {
    if (!(await this.starting)) return '';
    this.registrationId ||= await requestRegistrationId();
    return this.registrationId;
  }

  /** Hears arrivals, taps and messages without a notification. */
  addListener(listener: (message: PushMessage) => void): Unsubscribe {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  /**
   * Takes the taps of one kind, in place of an earlier handler: "navigateToChat" gets
   * {conversationId, name, isGroup}, "navigateToTask" {taskId}, "navigateToSchedule" {eventId}.
   */
  registerHandler(name: string, handler: (data: object) => void): void {
    this.tapHandlers.set(name, handler);
  }

  setTags = (tags: string[]) => pushSdk.updateTags({ sequence: this.nextSequence(), tags });
  addTags = (tags: string[]) => pushSdk.addTags({ sequence: this.nextSequence(), tags });
  deleteTag = (tags: string[]) => pushSdk.deleteTag({ sequence: this.nextSequence(), tags });
  cleanTags = () => pushSdk.deleteTags({ sequence: this.nextSequence() });

  setBadge = (count: number) => pushSdk.setBadge({ badge: count, appBadge: count });

  isNotificationEnabled = () =>
    new Promise<boolean>(resolve => {
      pushSdk.isNotificationEnabled(enabled => resolve(Boolean(enabled)));
    });

  clearNotifications(): void {
    if (device.os === 'android') pushSdk.clearAllNotifications();
  }

  stopPush(): void {
    if (device.os === 'android') pushSdk.stopPush();
  }

  resumePush(): void {
    if (device.os === 'android') pushSdk.resumePush();
  }

  async isPushStopped(): Promise<boolean> {
    if (device.os !== 'android') return false;
    return new Promise(resolve => {
      pushSdk.getPushStatus(({ isStopped }) => resolve(isStopped ?? false));
    });
  }

  /** Back to the state before `initialize`. */
  destroy(): void {
    for (const callback of [this.onConnect, this.onNotification, this.onCustomMessage]) {
      pushSdk.removeListener(callback);
    }
    this.listeners.clear();
    this.tapHandlers.clear();
    this.registrationId = '';
    this.starting = null;
  }

  private async start(settings: PushSettings): Promise<boolean> {
    try {
      pushSdk.init(settings);
      pushSdk.setBackgroundEnable(true);
      if (device.os === 'android') prepareAndroid(settings.channel);
      pushSdk.addConnectEventListener(this.onConnect);
      pushSdk.addNotificationListener(this.onNotification);
      pushSdk.addCustomMessageListener(this.onCustomMessage);
      this.registrationId = await this.waitForRegistrationId();
      return true;
    } catch (error) {
      logError('[Push] Failed to initialize:', error);
      return false;
    }
  }

  private waitForRegistrationId(): Promise<string> {
    return new Promise(resolve => {
      let attempts = 0;
      const finish = (id: string) => {
        clearInterval(poll);
        clearTimeout(limit);
        this.askForId = null;
        resolve(id);
      };
      const ask = () =>
        pushSdk.getRegistrationID(({ registerID }) => {
          if (registerID) finish(registerID);
        });
      const poll = setInterval(() => {
        attempts += 1;
        ask();
      }, POLL_INTERVAL);
      const limit = setTimeout(() => {
        logWarn(`[Push] Registration ID timeout after ${attempts} attempts`);
        finish('');
      }, ID_TIMEOUT);
      this.askForId = ask;
      ask();
    });
  }

  private readonly onConnect = ({ connectEnable }: { connectEnable: boolean }) => {
    if (connectEnable) this.askForId?.();
  };

  private readonly onNotification = (event: PushNotificationEvent) => {
    const message = messageOf(event, event.title);
    this.tellListeners(message);
    if (event.notificationEventType !== 'notificationArrived') this.openTapped(message);
  };

  private readonly onCustomMessage = (event: PushNotificationEvent) =>
    this.tellListeners(messageOf(event, event.extras?.title));

  private openTapped({ title, extras }: PushMessage): void {
    const { type, taskId, eventId, conversationId, senderName, isGroup } = extras;
    const open = (name: string, data: object) => this.tapHandlers.get(name)?.(data);
    if (type === 'task' && taskId) open('navigateToTask', { taskId });
    if (type === 'schedule' && eventId) open('navigateToSchedule', { eventId });
    if (type === 'chat' && conversationId) {
      const name = senderName || title;
      open('navigateToChat', { conversationId, name, isGroup: isGroup === 'true' });
    }
  }

  private tellListeners(message: PushMessage): void {
    for (const listener of this.listeners) {
      try {
        listener(message);
      } catch (error) {
        logError('[Push] Listener error:', error);
      }
    }
  }

  private nextSequence(): number {
    this.sequence += 1;
    return this.sequence;
  }
}

export const pushService = new PushNotificationService();

/** For the server, with sign-in and sign-out. Empty when there is none; never fails. */
export async function getPushRegisterId(): Promise<string> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    const tooLate = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('Registration ID lookup timed out')), ID_TIMEOUT);
    });
    return await Promise.race([pushService.getRegistrationId(), tooLate]);
  } catch (error) {
    logWarn('[Push] Registration ID unavailable:', error);
    return '';
  } finally {
    clearTimeout(timer);
  }
}

/** Nobody waits for the answer: the registration id comes without it, and sign-in needs the id. */
function prepareAndroid(channel: string): void {
  pushSdk.setChannelAndSound?.({ channel, channelId: channel });
  if (device.androidApiLevel < ANDROID_13) {
    pushSdk.requestPermission();
  } else {
    // Through the app's own permissions, which first explain what this one is for.
    permissions.request('POST_NOTIFICATIONS').catch(error => {
      logWarn('[Push] Failed to ask for notifications:', error);
    });
  }
}

const requestRegistrationId = () =>
  new Promise<string>(resolve => {
    pushSdk.getRegistrationID(({ registerID }) => resolve(registerID ?? ''));
  });

const messageOf = (event: PushNotificationEvent, title: string | undefined): PushMessage => ({
  messageId: event.messageID,
  title: title || DEFAULT_TITLE,
  content: event.content ?? '',
  extras: event.extras ?? {},
});

/** Push notifications: starts the vendor's service once, knows this device's registration id, passes taps on. */

import { pushSdk } from '../../platform/network/push';
import type { PushNotificationEvent } from '../../platform/network/push.types';
import { keyValue } from '../../platform/storage/keyValue';
import { device } from '../../platform/system/device';
import { Emitter } from '../async/emitter';
import { logError, logWarn } from '../log';
import { permissions } from './permissions';

const POLL_INTERVAL = 1_000;
/** Sign-in and sign-out wait for the registration id, so nobody may wait longer than this. */
const ID_TIMEOUT = 15_000;
const DEFAULT_TITLE = '新消息';
/** From here on Android asks the user before it shows notifications. */
const ANDROID_13 = 33;
/** Where it is kept that this question has been asked. */
const ASKED = 'notifications-asked';

interface PushSettings {
  appKey: string;
  channel: string;
  production: boolean;
}

/** What arrived or was tapped. */
export interface PushMessage {
  messageId: string;
  title: string;
  content: string;
  extras: Record<string, string>;
}

class PushNotificationService {
  private starting: Promise<boolean> | null = null;
  private isRunning = false;
  private registrationId = '';
  /** Set while the first registration id is awaited. */
  private askForId: (() => void) | null = null;
  private readonly tapHandlers = new Map<string, (data: object) => void>();
  private readonly messages = new Emitter<{ push: [PushMessage] }>();
  private tagSequence = 0;

  /** Starts once per process; a failure is final. A device without registration id counts as started. */
  initialize(settings: PushSettings): Promise<boolean> {
    this.starting ??= this.start(settings);
    return this.starting;
  }

  /** Empty when there is none (yet). */
  async getRegistrationId(): Promise<string> {
    // Stopped by a sign-out before the last restart, the vendor's service may give none.
    if (!this.registrationId) this.resumePush();
    if (!(await this.starting)) return '';
    this.registrationId ||= await this.requestRegistrationId();
    return this.registrationId;
  }

  /** Asks the vendor's service once. */
  requestRegistrationId = () =>
    new Promise<string>(resolve => {
      pushSdk.getRegistrationID(({ registerID }) => resolve(registerID ?? ''));
    });

  /**
   * Takes the taps of one kind, in place of an earlier handler: "navigateToChat" gets
   * {conversationId, name, isGroup}, "navigateToTask" {taskId}, "navigateToSchedule" {eventId}.
   */
  registerHandler(name: string, handler: (data: object) => void): void {
    this.tapHandlers.set(name, handler);
  }

  /** Hears arrivals, taps and messages for the app itself. Returns the function that ends it. */
  addListener = (listener: (message: PushMessage) => void) => this.messages.on('push', listener);

  setTags = (tags: string[]) => pushSdk.updateTags({ sequence: ++this.tagSequence, tags });
  addTags = (tags: string[]) => pushSdk.addTags({ sequence: ++this.tagSequence, tags });
  deleteTag = (tags: string[]) => pushSdk.deleteTag({ sequence: ++this.tagSequence, tags });
  cleanTags = () => pushSdk.deleteTags({ sequence: ++this.tagSequence });

  isNotificationEnabled = isNotificationEnabled;

  /** Those that show on the device. */
  clearNotifications = () => {
    if (this.registrationId) pushSdk.clearAllNotifications();
  };

  /** Until `resumePush`, also after a restart. A device that has no id yet must go on to get one. */
  stopPush(): void {
    if (!this.registrationId) return;
    // Once it is stopped, neither may have an effect.
    this.clearNotifications();
    this.setBadge(0);
    pushSdk.stopPush();
  }

  resumePush(): void {
    if (this.isRunning) pushSdk.resumePush();
  }

  isPushStopped = () =>
    new Promise<boolean>(resolve => {
      pushSdk.getPushStatus(({ isStopped = false }) => resolve(isStopped));
    });

  setBadge = (count: number) => pushSdk.setBadge({ badge: count, appBadge: count });

  /** Forgets who listens; `initialize` then starts anew. */
  destroy(): void {
    for (const callback of [this.onConnect, this.onNotification, this.onCustomMessage]) {
      pushSdk.removeListener(callback);
    }
    this.messages.clear();
    this.tapHandlers.clear();
    this.starting = null;
    this.isRunning = false;
    this.registrationId = '';
  }

  private readonly onConnect = ({ connectEnable }: { connectEnable: boolean }) => {
    if (connectEnable) this.askForId?.();
  };

  private readonly onNotification = (event: PushNotificationEvent) => {
    // Android tells of each that is swiped away.
    if (event.notificationEventType === 'notificationDismissed') return;
    const message = toMessage(event);
    this.messages.emit('push', message);
    if (event.notificationEventType !== 'notificationArrived') this.openTapped(message);
  };

  private readonly onCustomMessage = (event: PushNotificationEvent) =>
    this.messages.emit('push', toMessage({ ...event, title: event.extras?.title }));

  private async start(settings: PushSettings): Promise<boolean> {
    // Without a key no id will ever come, and signing in would wait for one.
    if (!settings.appKey) return false;
    try {
      pushSdk.init(settings);
      this.isRunning = true;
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
    askForNotifications().catch(error => {
      logWarn('[Push] Failed to ask for notifications:', error);
    });
  }
}

/** Once: whoever changes their mind finds the choice in the system's settings. */
async function askForNotifications(): Promise<void> {
  if ((await isNotificationEnabled()) || (await keyValue.getItem(ASKED))) return;
  await permissions.request('POST_NOTIFICATIONS');
  await keyValue.setItem(ASKED, 'true');
}

function isNotificationEnabled(): Promise<boolean> {
  return new Promise(resolve => pushSdk.isNotificationEnabled(resolve));
}

const toMessage = ({ messageID, title, content, extras }: PushNotificationEvent): PushMessage => ({
  messageId: messageID,
  title: title || DEFAULT_TITLE,
  content: content ?? '',
  extras: extras ?? {},
});

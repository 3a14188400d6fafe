/** Push notifications: starts the vendor's service once, knows this device's registration id, passes taps on. */

import { pushSdk } from '../../platform/network/push';
import type { PushNotificationEvent } from '../../platform/network/push.types';
import { keyValue } from '../../platform/storage/keyValue';
import { device } from '../../platform/system/device';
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

class PushNotificationService {
  private starting: Promise<boolean> | null = null;
  private registrationId = '';
  /** Set while the first registration id is awaited. */
  private askForId: (() => void) | null = null;
  private readonly tapHandlers = new Map<string, (data: object) => void>();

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

  /**
   * Takes the taps of one kind, in place of an earlier handler: "navigateToChat" gets
   * {conversationId, name, isGroup}, "navigateToTask" {taskId}, "navigateToSchedule" {eventId}.
   */
  registerHandler(name: string, handler: (data: object) => void): void {
    this.tapHandlers.set(name, handler);
  }

  /** Until `resume`, also after a restart. A device that has no id yet must go on to get one. */
  stop(): void {
    if (this.registrationId) pushSdk.stopPush();
  }

  resume(): void {
    if (this.registrationId) pushSdk.resumePush();
  }

  setBadge = (count: number) => pushSdk.setBadge({ badge: count, appBadge: count });

  private async start(settings: PushSettings): Promise<boolean> {
    // Without a key no id will ever come, and signing in would wait for one.
    if (!settings.appKey) return false;
    try {
      pushSdk.init(settings);
      pushSdk.setBackgroundEnable(true);
      if (device.os === 'android') prepareAndroid(settings.channel);
      pushSdk.addConnectEventListener(({ connectEnable }) => {
        if (connectEnable) this.askForId?.();
      });
      pushSdk.addNotificationListener(event => {
        if (event.notificationEventType !== 'notificationArrived') this.openTapped(event);
      });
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

  private openTapped({ title, extras = {} }: PushNotificationEvent): void {
    const { type, taskId, eventId, conversationId, senderName, isGroup } = extras;
    const open = (name: string, data: object) => this.tapHandlers.get(name)?.(data);
    if (type === 'task' && taskId) open('navigateToTask', { taskId });
    if (type === 'schedule' && eventId) open('navigateToSchedule', { eventId });
    if (type === 'chat' && conversationId) {
      const name = senderName || title || DEFAULT_TITLE;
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
  const isAllowed = await new Promise(resolve => pushSdk.isNotificationEnabled(resolve));
  if (isAllowed || (await keyValue.getItem(ASKED))) return;
  await permissions.request('POST_NOTIFICATIONS');
  await keyValue.setItem(ASKED, 'true');
}

const requestRegistrationId = () =>
  new Promise<string>(resolve => {
    pushSdk.getRegistrationID(({ registerID }) => resolve(registerID ?? ''));
  });

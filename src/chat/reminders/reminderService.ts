/**
 * Reminders wait on the device. When one is due the server is asked to send its card; what was
 * missed while the app was away is caught up when it comes back.
 */
import { ownUserId } from '../../auth/ownUser';
import { RefusedError } from '../../core/errors';
import { logWarn } from '../../core/log';
import { appActivity } from '../../platform/system/activity';
import { atTime } from '../../platform/system/atTime';
import { uuid } from '../../platform/system/crypto';
import {
  type MessageReminder,
  type ReminderRequest,
  reminderDAO,
} from '../../storage/messages/reminderDAO';
import { waitForNextCheck } from './nextCheck';
import { reminderApi } from './reminderApi';
import { NOT_IN_FUTURE } from './reminderTimes';

class ReminderService {
  private cancelCheck = () => {};
  private stopWatching?: () => void;
  private checking = false;

  start(): void {
    if (this.stopWatching) return;
    this.stopWatching = appActivity.subscribe(state => {
      if (state === 'active') this.check('foreground');
    });
    this.check('initial');
  }

  stop(): void {
    this.cancelCheck();
    this.stopWatching?.();
    this.stopWatching = undefined;
  }

  /** Gives the reminder's id. Rejects with a sentence for the user. */
  async scheduleReminder(request: ReminderRequest): Promise<number> {
    const userId = ownUserId();
    const createdAt = Date.now();
    if (!userId) throw new RefusedError('用户未登录');
    if (request.remindAt <= createdAt) throw new RefusedError(NOT_IN_FUTURE);
    const id = await reminderDAO.insert({ ...request, userId, createdAt, reminderKey: uuid() });
    if (id === null) throw new RefusedError('该消息在这个时间已有提醒');
    await this.scheduleNext();
    return id;
  }

  /** Too late once it is being sent. */
  async cancelReminder(id: number): Promise<void> {
    await reminderDAO.delete(id);
    await this.scheduleNext();
  }

  /** The latest first. */
  getConversationReminders = (conversationId: string): Promise<MessageReminder[]> =>
    reminderDAO.getByConversationId(ownUserId(), conversationId);

  async checkAndTriggerReminders(): Promise<void> {
    const userId = ownUserId();
    if (this.checking || !userId) return;
    this.checking = true;
    try {
      for (const reminder of await reminderDAO.getDueReminders(userId, Date.now())) {
        if (ownUserId() !== userId) break;
        await this.sendReminder(reminder);
      }
    } finally {
      this.checking = false;
      await this.scheduleNext();
    }
  }

  /** One attempt. After a failure the reminder waits again. */
  async sendReminder(reminder: MessageReminder): Promise<void> {
    if (!(await reminderDAO.markSending(reminder.id))) return;
    try {
      // The card, with the message's text, goes to whoever is signed in at this moment.
      if (ownUserId() !== reminder.userId) throw new RefusedError('用户未登录');
      await reminderApi.send(reminder);
      await reminderDAO.markSent(reminder.id);
    } catch (error) {
      const failure = error instanceof Error ? error.message : '发送提醒失败';
      await reminderDAO.markPending(reminder.id, failure);
    }
  }

  async scheduleNext(): Promise<void> {
    const wait = waitForNextCheck(await reminderDAO.getAllPending(ownUserId()), Date.now());
    this.cancelCheck();
    if (wait !== null && this.stopWatching)
      this.cancelCheck = atTime(Date.now() + wait, () => this.check('timer'));
  }

  private check(cause: string): void {
    this.checkAndTriggerReminders().catch(error =>
      logWarn(`[ReminderService] ${cause} check failed`, error),
    );
  }
}

export const reminderService = new ReminderService();

/** Gives the function that ends it. */
export function watchReminders(): () => void {
  reminderService.start();
  return () => reminderService.stop();
}

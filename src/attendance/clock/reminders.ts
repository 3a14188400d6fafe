/** Two notifications, some minutes before today's work begins and ends. */

import { showPermissionRefused } from '../../core/device/permissions';
import { pushService } from '../../core/device/push';
import { logDebug, logError } from '../../core/log';
import { MINUTE } from '../../core/time/durations';
import { localNotifications } from '../../platform/notifications/localNotifications';
import { device } from '../../platform/system/device';
import { type AttendanceOverview, DEFAULT_SETTINGS } from '../records';

const messageIds =
  device.os === 'android'
    ? { checkIn: '1001', checkOut: '1002' }
    : { checkIn: 'attendance_check_in_reminder', checkOut: 'attendance_check_out_reminder' };

const REMINDERS = [
  { kind: 'checkIn', title: '上班打卡提醒', ahead: '距离上班时间还有' },
  { kind: 'checkOut', title: '下班打卡提醒', ahead: '距离下班时间还有' },
] as const;

export const AttendanceReminderScheduler = { schedule, scheduleIfFuture, cancelAll, parseTime };

/** Whoever has switched notifications off would wait for the reminders in vain. */
export async function explainSilence(): Promise<void> {
  if (!localNotifications.outlastApp || (await pushService.isNotificationEnabled())) return;
  showPermissionRefused({ title: '无法提醒', ability: '通知' });
}

/** In place of the two that were set before. */
function schedule(
  remindEnabled: number,
  beforeMinutes = DEFAULT_SETTINGS.remindBeforeMinutes,
  todayStatus?: AttendanceOverview['todayStatus'],
): void {
  cancelAll();
  if (remindEnabled !== 1) return;
  const now = Date.now();
  for (const { kind, title, ahead } of REMINDERS) {
    const content = `${ahead}${beforeMinutes}分钟`;
    const time = todayStatus?.[kind];
    scheduleIfFuture(messageIds[kind], title, content, time, beforeMinutes * MINUTE, now);
  }
}

function scheduleIfFuture(
  messageID: string,
  title: string,
  content: string,
  time: string | undefined,
  leadTime: number,
  now: number,
): void {
  const start = parseTime(time);
  if (!start || start.getTime() - leadTime <= now) return;
  const broadcastTime = String(start.getTime() - leadTime);
  const extras = { type: 'attendance_reminder' };
  try {
    localNotifications.add({ messageID, title, content, broadcastTime, extras });
    logDebug(`[AttendanceReminder] Scheduled ${title}:`, new Date(Number(broadcastTime)));
  } catch (error) {
    logError(`[AttendanceReminder] Failed to schedule ${title}:`, error);
  }
}

function cancelAll(): void {
  try {
    for (const id of Object.values(messageIds)) localNotifications.remove(id);
  } catch (error) {
    logError('[AttendanceReminder] Failed to cancel reminders:', error);
  }
}

/** A time of today, or a date with its time. Without a zone it is the device's. */
function parseTime(value: string | undefined): Date | null {
  const text = value?.trim() ?? '';
  const [, hours, minutes, seconds = 0] = /^(\d{1,2}):(\d\d)(?::(\d\d))?$/.exec(text) ?? [];
  if (hours) {
    return new Date(new Date().setHours(Number(hours), Number(minutes), Number(seconds), 0));
  }
  // Engines agree only on the form with a "T".
  const instant = /^\d{4}-\d\d-\d\d[T ]\d/.test(text) ? Date.parse(text.replace(' ', 'T')) : NaN;
  return Number.isNaN(instant) ? null : new Date(instant);
}

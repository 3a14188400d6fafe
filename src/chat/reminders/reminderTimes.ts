/** The times that a reminder can be set to, in the device's time zone. */

import { toClockTime, toDateKeyFromDate } from '../../core/time/calendar';
import { HOUR } from '../../core/time/durations';

export const NOT_IN_FUTURE = '提醒时间必须晚于当前时间';

export function getReminderPresets(now = Date.now()): { label: string; timestamp: number }[] {
  const today = new Date(now);
  const tomorrowAt = (hour: number) =>
    new Date(today.getFullYear(), today.getMonth(), today.getDate() + 1, hour).getTime();
  return [
    { label: '1 小时后', timestamp: now + HOUR },
    { label: '2 小时后', timestamp: now + 2 * HOUR },
    { label: '明天上午 9:00', timestamp: tomorrowAt(9) },
    { label: '明天下午 2:00', timestamp: tomorrowAt(14) },
  ];
}

/** "2026-04-05" */
export const formatCustomReminderDate = toDateKeyFromDate;

/** "09:30" */
export const formatCustomReminderTime = toClockTime;

/** Null unless both are written as above, and the day exists. */
export function parseCustomReminderTime(dateText: string, timeText: string): number | null {
  const date = /^([1-9]\d{3})-(\d\d)-(\d\d)$/.exec(dateText.trim());
  const time = /^([01]\d|2[0-3]):([0-5]\d)$/.exec(timeText.trim());
  if (!date || !time) return null;
  const [year = 0, month = 0, day, hour, minute] = [...date.slice(1), ...time.slice(1)].map(Number);
  const moment = new Date(year, month - 1, day, hour, minute).getTime();
  return formatCustomReminderDate(moment) === date[0] ? moment : null;
}

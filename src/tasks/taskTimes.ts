/** Times of tasks are "YYYY-MM-DD HH:mm:ss" without a zone, read on the device's clock. */
import { addDays, toClockTime, toDateAndTime, toDateKeyFromDate } from '../core/time/calendar';

const TIME_TEXT = /^(\d{4})-(\d{2})-(\d{2})[ T](\d{2}):(\d{2})(?::(\d{2}))?$/;

/** A field beyond its range rolls over. */
export function parseServerDateTime(text: string): Date | null {
  const fields = TIME_TEXT.exec(text.trim())?.slice(1);
  if (!fields) return null;
  const [year = 0, month = 0, day, hour, minute, second] = fields.map(field => Number(field ?? 0));
  return new Date(year, month - 1, day, hour, minute, second);
}

export const formatServerDateTime = (time: Date | number) => `${toDateAndTime(time)}:00`;

/** "今天 18:00", "明天 18:00", "3月1日 18:00"; what can't be read stays as it is. */
export function formatDueLabel(text: string, now = new Date()): string {
  const due = parseServerDateTime(text);
  if (!due) return text;
  const today = toDateKeyFromDate(now);
  const nearDay = { [today]: '今天', [addDays(today, 1)]: '明天' }[toDateKeyFromDate(due)];
  return `${nearDay ?? `${due.getMonth() + 1}月${due.getDate()}日`} ${toClockTime(due)}`;
}

export function buildDuePresets(now = new Date()) {
  const eveningIn = (days: number) => `${addDays(toDateKeyFromDate(now), days)} 18:00:00`;
  return [
    { key: 'none', label: '不设置', value: '' },
    { key: 'today', label: '今天 18:00', value: eveningIn(0) },
    { key: 'tomorrow', label: '明天 18:00', value: eveningIn(1) },
    { key: 'nextWeek', label: '下周一 18:00', value: eveningIn((8 - now.getDay()) % 7 || 7) },
  ];
}

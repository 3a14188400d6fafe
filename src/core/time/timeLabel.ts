import { toClockTime } from './calendar';
import { DAY } from './durations';

/** "09:05" today, "昨天", "3/7" this year, else "2024/12/31". Nothing for a missing time. */
export function formatTimeLabel(time: string | number | null, now = new Date()): string {
  const date = new Date(time ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return '';
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();
  const [month, day] = [date.getMonth() + 1, date.getDate()];
  if (date.getTime() >= midnight) return toClockTime(date);
  if (date.getTime() >= midnight - DAY) return '昨天';
  const isThisYear = date.getFullYear() === now.getFullYear();
  return isThisYear ? `${month}/${day}` : `${date.getFullYear()}/${month}/${day}`;
}

/** "09:30", "昨天 09:30", "3月5日 09:30". */
export function formatTime(timestamp: number, now: number): string {
  const date = new Date(timestamp);
  const time = toClockTime(date);
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  if (timestamp >= midnight) return time;
  if (timestamp >= midnight - DAY) return `昨天 ${time}`;
  return `${date.getMonth() + 1}月${date.getDate()}日 ${time}`;
}

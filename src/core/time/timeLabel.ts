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

/** The agent reads and writes times on the phone's clock. */
import { isDateKey, toDateAndTime, twoDigits } from '../core/time/calendar';

/** "2026-08-28 18:00:00" */
export const formatLocalTime = (time: number) =>
  `${toDateAndTime(time)}:${twoDigits(new Date(time).getSeconds())}`;

/** Not every engine refuses 25:00. */
const TIME =
  /^(\d{4})[-/年](\d\d?)[-/月](\d\d?)(?:[ T]+([01]?\d|2[0-3]|24(?=:00))(:[0-5]\d(?::[0-5]\d)?)(?:\.\d+)?(Z|[+-]\d\d:?\d\d)?)?$/;

/** Epoch milliseconds of a day, or of a day with a time, which may name its zone. */
export function parseLocalTime(value: unknown): number | undefined {
  const parts = typeof value === 'string' && TIME.exec(value.replace('日', ' ').trim());
  if (!parts) return undefined;
  const [, year, month = '', date = '', hour = '0', minutes = ':00', zone = ''] = parts;
  const day = [year, month.padStart(2, '0'), date.padStart(2, '0')].join('-');
  if (!isDateKey(day)) return undefined;
  // Only this form is read alike by every engine.
  const clock = hour.padStart(2, '0') + minutes;
  const time = Date.parse(`${day}T${clock}${zone.replace(/(\d\d)(\d\d)$/, '$1:$2')}`);
  return Number.isNaN(time) ? undefined : time;
}

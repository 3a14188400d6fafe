/** The date and the time of a record. They come as epoch milliseconds or as the server's own text. */
import { toDateKeyFromDate } from '../core/time/calendar';

/** "HH:mm" */
export const formatClockDisplayTime = (value: unknown) => timeOf(value, '--:--');

/** "HH:mm:ss" */
export const formatClockDetailTime = (value: unknown) => timeOf(value, '--:--:--');

/** Where the time begins in "YYYY-MM-DD HH:mm:ss". */
const AFTER_DATE = 11;

function timeOf(value: unknown, blank: string): string {
  if (typeof value === 'string') {
    const [text, end] = [value.trim(), AFTER_DATE + blank.length];
    return text.length >= end ? text.slice(AFTER_DATE, end) : text || blank;
  }
  if (typeof value !== 'number' || Number.isNaN(new Date(value).getTime())) return blank;
  return new Date(value).toTimeString().slice(0, blank.length);
}

/** "YYYY-MM-DD". Empty where the value holds no date. */
export function normalizeCalendarDate(value: unknown): string {
  if (typeof value === 'string') return value.trim().replace(/[/.]/g, '-').slice(0, 10);
  if (typeof value !== 'number' || Number.isNaN(new Date(value).getTime())) return '';
  return toDateKeyFromDate(value);
}

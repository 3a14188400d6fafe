/** The time of a record in words. It comes as epoch milliseconds or as the server's own text. */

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

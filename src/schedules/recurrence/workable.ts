import type { RRuleTemporal } from 'rrule-temporal';

const LONGEST = 2000;
/** A list of times, however it is written. */
const SEVERAL_TIMES = /BY(HOUR|MINUTE|SECOND)[^;:]*,/i;

/** Whether the library should see the text at all: it works out a whole day while it reads. */
export const isReadable = (text: string) => text.length <= LONGEST && !SEVERAL_TIMES.test(text);

/** Those that are counted are gone through one by one, from the first. The editor takes three digits. */
const MOST_COUNTED = 1000;

/**
 * Whether anybody could keep to the rule, and working out when it applies costs next to nothing:
 * whoever is invited to a series has it in their calendar. Occurrences are also named by their
 * dates, so a day has one at most.
 */
export function isWorkable(rule: RRuleTemporal): boolean {
  const parts = rule.options();
  const { freq, count, byDay = [], byHour = [], byMinute = [], bySecond = [] } = parts;
  if ([byHour, byMinute, bySecond].some(times => times.length > 1)) return false;
  if (parts.byWeekNo || parts.byYearDay || parts.rDate || parts.rscale) return false;
  if (count && (count > MOST_COUNTED || parts.dtstart.epochMilliseconds < 0)) return false;
  // For each time that counts, all days of those months are gone through.
  if (freq === 'YEARLY' && count && parts.bySetPos && parts.byMonth?.length !== 1) return false;

  if (freq === 'MONTHLY' || freq === 'YEARLY') return true;
  const isWithinMonth = parts.bySetPos || byDay.some(day => /\d/.test(day));
  const isSieved = parts.byMonth || parts.byMonthDay;
  return (freq === 'DAILY' || freq === 'WEEKLY') && !isWithinMonth && !(count && isSieved);
}

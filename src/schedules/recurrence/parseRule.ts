import { RRuleTemporal } from 'rrule-temporal';
import { logError } from '../../core/log';
import { toOffsetISO } from '../times';
import { type RecurrenceRule, readRule, startingAt } from './rule';
import { isReadable } from './workable';

/** As much of a stored rule as the editor can show; null when it can't be read. */
export function parseRRuleString(text: string): RecurrenceRule | null {
  try {
    if (!isReadable(text)) throw new Error('the rule asks for too much');
    // The library insists on a start; which one does not matter here.
    const rruleString = startingAt(text, '1970-01-01T00:00Z');
    const { freq, byDay = [], until, ...parts } = new RRuleTemporal({ rruleString }).options();
    // "3TU" is another way to write the month's third Tuesday.
    const ordinal = freq === 'MONTHLY' && byDay.length === 1 && Number(byDay[0]?.slice(0, -2));
    return readRule({
      ...parts,
      ...(ordinal && { bySetPos: [ordinal] }),
      frequency: freq,
      byWeekday: byDay.map(day => day.slice(-2)),
      until: until && toOffsetISO(until.epochMilliseconds),
    });
  } catch (error) {
    logError('Failed to parse RRULE:', error);
    return null;
  }
}

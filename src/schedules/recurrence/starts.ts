/**
 * When a series takes place. Its rule runs on the wall times of its own zone: "every Monday at 7"
 * is Sunday in UTC, and stays at 7 when the clocks change. An unusable rule throws.
 */
import { RRuleTemporal } from 'rrule-temporal';
import { DAY } from '../../core/time/durations';
import { dateKeyIn, toInstant, toWallTime } from '../../core/time/timeZones';
import { fromStamp, startingAt, toStamp } from './rule';
import { isReadable, isWorkable } from './workable';

export interface Series {
  startsAt: string;
  timezone: string;
  recurrenceRule: string;
  /** Its last day, where it has been cut short. */
  recurrenceEndDate?: string | null;
}

/** Both ends count. */
export function startsBetween(series: Series, from: number, to: number): number[] {
  return wallClockRule(series)
    .between(new Date(from - DAY), new Date(to + DAY), true)
    .map(wall => toInstant(wall.epochMilliseconds, series.timezone))
    .filter(start => start >= from && start <= to && isBeforeEnd(series, start));
}

/** The first at or after that instant, if it comes in time: a rare one may take long to find. */
export function nextStart(series: Series, from: number, within = LIFETIME): number | undefined {
  const wallFrom = toWallTime(from, series.timezone);
  const wall = wallClockRule(series, wallFrom + within).next(new Date(wallFrom), true);
  const start = wall && toInstant(wall.epochMilliseconds, series.timezone);
  return start && isBeforeEnd(series, start) ? start : undefined;
}

const LIFETIME = 80 * 365 * DAY;
const STAMP = /\d{8}T\d{6}Z/g;

/** `until` is where to stop looking: a rule that never applies would be tried for ages. */
function wallClockRule({ recurrenceRule, startsAt, timezone }: Series, until?: number) {
  if (!isReadable(recurrenceRule)) throw new Error('the rule asks for too much');
  const hasStart = /^DTSTART:\d{8}T\d{6}Z\s+RRULE:/m.test(recurrenceRule);
  const text = hasStart ? recurrenceRule : startingAt(recurrenceRule, startsAt);
  const onWall = text.replace(STAMP, stamp => toStamp(toWallTime(fromStamp(stamp), timezone)));
  const rule = new RRuleTemporal({ rruleString: until ? endedBy(until, onWall) : onWall });
  if (!isWorkable(rule)) throw new Error('the rule asks for too much');
  return rule;
}

function endedBy(time: number, text: string): string {
  const end = toStamp(time);
  const [, ownEnd] = /UNTIL=(\w+)/i.exec(text) ?? [];
  if (!ownEnd) return text.replace(/FREQ=/i, `UNTIL=${end};$&`);
  return ownEnd < end ? text : text.replace(ownEnd, end);
}

const isBeforeEnd = ({ recurrenceEndDate, timezone }: Series, start: number) =>
  !recurrenceEndDate || dateKeyIn(start, timezone) <= recurrenceEndDate;

/**
 * When a series takes place. Its rule runs on the wall times of its own zone: "every Monday at 7"
 * is Sunday in UTC, and stays at 7 when the clocks change. An unusable rule throws.
 */
import { RRuleTemporal } from 'rrule-temporal';
import { DAY } from '../../core/time/durations';
import { dateKeyIn, toInstant, toWallTime } from '../../core/time/timeZones';
import { fromStamp, startingAt, toStamp } from './rule';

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

/** The first at or after that instant. */
export function nextStart(series: Series, from: number): number | undefined {
  const wall = wallClockRule(series).next(new Date(toWallTime(from, series.timezone)), true);
  const start = wall && toInstant(wall.epochMilliseconds, series.timezone);
  return start && isBeforeEnd(series, start) ? start : undefined;
}

/** Occurrences are named by their dates, so a day has one at most. */
const SEVERAL_A_DAY = /FREQ=(SECOND|MINUTE|HOUR)LY|BY(SECOND|MINUTE|HOUR)=\d+,/i;
const STAMP = /\d{8}T\d{6}Z/g;

function wallClockRule({ recurrenceRule, startsAt, timezone }: Series) {
  if (SEVERAL_A_DAY.test(recurrenceRule)) throw new Error('more than one occurrence a day');
  const hasStart = /^DTSTART:\d{8}T\d{6}Z/m.test(recurrenceRule);
  const text = hasStart ? recurrenceRule : startingAt(recurrenceRule, startsAt);
  const rruleString = text.replace(STAMP, stamp => toStamp(toWallTime(fromStamp(stamp), timezone)));
  return new RRuleTemporal({ rruleString });
}

const isBeforeEnd = ({ recurrenceEndDate, timezone }: Series, start: number) =>
  !recurrenceEndDate || dateKeyIn(start, timezone) <= recurrenceEndDate;

/** A repetition as the editor holds it, and the RFC 5545 text that is stored for it. */

import { asFields, asList, asNumber, asOneOf, asText } from '../../core/read';
import { isDateKey, localTime } from '../../core/time/calendar';
import { DAY } from '../../core/time/durations';
import { deviceZone, toInstant } from '../../core/time/timeZones';

export const WEEKDAYS = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'] as const;
export type Weekday = (typeof WEEKDAYS)[number];
export const WORKDAYS = WEEKDAYS.slice(0, 5);

const FREQUENCIES = ['DAILY', 'WEEKLY', 'MONTHLY', 'YEARLY', 'WORKDAY'] as const;
export type Frequency = (typeof FREQUENCIES)[number];

export interface RecurrenceRule {
  /** "WORKDAY" is stored as a weekly rule. Absent for one that the editor doesn't know. */
  frequency?: Frequency;
  interval?: number;
  byWeekday?: readonly Weekday[];
  byMonthDay?: readonly number[];
  /** Which of the month's matching weekdays, from 1. */
  bySetPos?: readonly number[];
  /** An instant, or a date, all of which counts. */
  until?: string;
  count?: number;
}

/** By hand: peers know the parts in this order. */
export function buildRRuleString(rule: RecurrenceRule, start: string, zone = deviceZone()): string {
  const { frequency = 'DAILY', interval, byWeekday, until, count } = rule;
  const isWorkday = frequency === 'WORKDAY';
  const parts = Object.entries({
    FREQ: isWorkday ? 'WEEKLY' : frequency,
    INTERVAL: interval || 1,
    BYDAY: (isWorkday ? WORKDAYS : byWeekday)?.join(),
    BYMONTHDAY: rule.byMonthDay?.join(),
    BYSETPOS: rule.bySetPos?.join(),
    UNTIL: until && toStamp(isDateKey(until) ? endOfDay(until, zone) : until),
    COUNT: count,
  }).flatMap(([name, value]) => (value ? [`${name}=${value}`] : []));
  return startingAt(`RRULE:${parts.join(';')}`, start);
}

/** The same rule, letter for letter, from another start. Some programs leave out "RRULE:". */
export function startingAt(text: string, start: string): string {
  const rule = text.replace(/^DTSTART.*\s*/im, '').trim();
  return `DTSTART:${toStamp(start)}\n${rule.replace(/^(?=[A-Z]+=)/i, 'RRULE:')}`;
}

export const weekdayOf = (date: string): Weekday =>
  WEEKDAYS.at(localTime(date).getDay() - 1) ?? 'MO';

/** "9999-12-31" often stands for no end: on other clocks that may be in a year of five digits. */
const LATEST = Date.UTC(9999, 11, 31, 23, 59, 59);

/** "20250303T010000Z" */
export const toStamp = (time: Date | number | string) =>
  new Date(Math.min(Number(new Date(time)), LATEST)).toISOString().replace(/[-:]|\.\d+/g, '');

export const fromStamp = (stamp: string) =>
  Date.parse(stamp.replace(/(....)(..)(..)T(..)(..)/, '$1-$2-$3T$4:$5:'));

/** The last second of that day on the clocks of a zone. */
export const endOfDay = (date: string, zone: string) =>
  toInstant(Date.parse(date) + DAY - 1000, zone);

export function readRule(value: unknown): RecurrenceRule {
  const rule = asFields(value);
  const until = asText(rule.until);
  return {
    frequency: asOneOf(rule.frequency, FREQUENCIES),
    interval: asNumber(rule.interval),
    byWeekday: listOf(rule.byWeekday, day => asOneOf(day, WEEKDAYS)),
    byMonthDay: listOf(rule.byMonthDay, asNumber),
    bySetPos: listOf(rule.bySetPos, asNumber),
    until: until && !Number.isNaN(Date.parse(until)) ? until : undefined,
    count: asNumber(rule.count),
  };
}

function listOf<Item>(value: unknown, read: (item: unknown) => Item | undefined) {
  const items = asList(value).flatMap(item => read(item) ?? []);
  return items.length > 0 ? items : undefined;
}

/** What becomes of a series when one of its occurrences, and the others with it, begins elsewhere. */
import {
  addDays,
  dayOf,
  daysBetween,
  daysInMonth,
  monthOf,
  shiftMonth,
  toDateKey,
} from '../../core/time/calendar';
import { dateKeyIn, toWallTime } from '../../core/time/timeZones';
import { endOfDay, fromStamp, startingAt, toStamp, weekdayOf } from './rule';

export interface Start {
  startsAt: string;
  timezone: string;
}

/** The days on which one occurrence begins, before and after. */
export interface Move {
  from: string;
  to: string;
}

export const dateOf = ({ startsAt, timezone }: Start) => dateKeyIn(Date.parse(startsAt), timezone);

export const isSameStart = (one: Start, other: Start) =>
  Date.parse(one.startsAt) === Date.parse(other.startsAt) && one.timezone === other.timezone;

/** The rule for another start. */
export function movedRule(text: string, before: Start, after: Start): string {
  if (isSameStart(before, after)) return startingAt(text, after.startsAt);
  const move = { from: dateOf(before), to: dateOf(after) };
  const sinceMidnight =
    toWallTime(Date.parse(before.startsAt), before.timezone) - Date.parse(move.from);
  const moved = onOtherDay(text, move).replace(/UNTIL=(\d{8}T\d{6}Z)/, (_, stamp) => {
    // As many as before: the last day on which it may begin moves as far as the start.
    const last = dateKeyIn(fromStamp(stamp) - sinceMidnight, before.timezone);
    const until = endOfDay(addDays(last, daysBetween(move.from, move.to)), after.timezone);
    return `UNTIL=${toStamp(until)}`;
  });
  return startingAt(moved, after.startsAt);
}

/** Where another occurrence of the series goes. The rule is the moved one. */
export function movedDate(rule: string, date: string, { from, to }: Move): string {
  const period = /FREQ=(MONTH|YEAR)LY/.exec(rule)?.[1];
  if (from === to || !period || namesSeveralDays(rule)) {
    return addDays(date, daysBetween(from, to));
  }
  const step = (Number(/INTERVAL=(\d+)/.exec(rule)?.[1]) || 1) * (period === 'YEAR' ? 12 : 1);
  const isLikeNew = (day: string) =>
    /BY(MONTH)?DAY=/.test(rule)
      ? onOtherDay(rule, { from: to, to: day }) === rule
      : dayOf(day) === dayOf(to);
  const months = monthsUntil(to) - monthsUntil(from);
  // Not every month has a 31st or a fifth Monday, and February's fifth comes every 28 years.
  for (let turn = 0; turn <= 28; turn += 1) {
    const former = monthOf(date);
    const { year, month } = shiftMonth(former.year, former.month, months + turn * step);
    const days = Array.from({ length: daysInMonth(year, month) }, (_, index) =>
      toDateKey(year, month, index + 1),
    );
    const day = days.find(isLikeNew);
    if (day) return day;
  }
  return addDays(date, daysBetween(from, to));
}

export const namesSeveralDays = (rule: string) => /BY[A-Z]+=[^;\s]+,/.test(rule);

/**
 * A rule that names only the day of the former start names that of the new one. One that names
 * several keeps them: which of them was meant can't be known.
 */
export function onOtherDay(rule: string, { from, to }: Move): string {
  if (namesSeveralDays(rule)) return rule;
  return rule.replace(/(BY[A-Z]+)=([^;\s]+)/g, (part, name, value) =>
    nameOf(from, name, value) === value ? `${name}=${nameOf(to, name, value)}` : part,
  );
}

/** How a part of a rule names a date. What counts from the month's end goes on doing so. */
function nameOf(date: string, part: string, like: string): string | undefined {
  const [{ year, month }, day] = [monthOf(date), dayOf(date)];
  const daysLeft = daysInMonth(year, month) - day + 1;
  const count = (unit: number) =>
    String(like.startsWith('-') ? -Math.ceil(daysLeft / unit) : Math.ceil(day / unit));
  switch (part) {
    case 'BYDAY':
      return `${/\d/.test(like) ? count(7) : ''}${weekdayOf(date)}`;
    case 'BYSETPOS':
      return count(7);
    case 'BYMONTHDAY':
      return count(1);
    case 'BYMONTH':
      return String(month);
  }
}

const monthsUntil = (date: string) => monthOf(date).year * 12 + monthOf(date).month;

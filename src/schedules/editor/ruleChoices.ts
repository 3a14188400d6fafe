/** What each choice of the rule picker makes of a rule. Dates are the form's start. */
import { dayIn, dayOf, monthOf, shiftMonth } from '../../core/time/calendar';
import type { Move } from '../recurrence/move';
import {
  type Frequency,
  type RecurrenceRule,
  WEEKDAYS,
  type Weekday,
  WORKDAYS,
  weekdayOf,
} from '../recurrence/rule';

export type MonthlyMode = 'byMonthDay' | 'byWeekday';
export type EndMode = 'never' | 'count' | 'until';

export const DAILY: RecurrenceRule = { frequency: 'DAILY', interval: 1 };

export const monthlyModeOf = ({ bySetPos }: RecurrenceRule): MonthlyMode =>
  bySetPos?.length ? 'byWeekday' : 'byMonthDay';

export function endModeOf({ count, until }: RecurrenceRule): EndMode {
  if (count) return 'count';
  return until ? 'until' : 'never';
}

/** The former days are dropped, the end stays. */
export function withFrequency(
  rule: RecurrenceRule,
  frequency: Frequency,
  date: string,
  monthlyMode = monthlyModeOf(rule),
): RecurrenceRule {
  const days = daysOf(frequency, date, monthlyMode);
  return { frequency, interval: 1, ...days, count: rule.count, until: rule.until };
}

const daysOf = (frequency: Frequency, date: string, monthlyMode: MonthlyMode): RecurrenceRule =>
  ({
    DAILY: {},
    WEEKLY: { byWeekday: [weekdayOf(date)] },
    MONTHLY: monthlyDays(monthlyMode, date),
    YEARLY: {},
    WORKDAY: { byWeekday: WORKDAYS },
  })[frequency];

export const monthlyDays = (mode: MonthlyMode, date: string): RecurrenceRule =>
  mode === 'byMonthDay'
    ? { byMonthDay: [dayOf(date)] }
    : { byWeekday: [weekdayOf(date)], bySetPos: [Math.ceil(dayOf(date) / 7)] };

/** The last weekday stays. */
export function toggleWeekday(rule: RecurrenceRule, day: Weekday): RecurrenceRule {
  const { byWeekday: days = [] } = rule;
  const byWeekday = WEEKDAYS.filter(code => days.includes(code) !== (code === day));
  return byWeekday.length > 0 ? { ...rule, byWeekday } : rule;
}

export const withEnd = (rule: RecurrenceRule, mode: EndMode, date: string, count: number) => ({
  ...rule,
  count: mode === 'count' ? count : undefined,
  until: mode === 'until' ? monthAfter(date) : undefined,
});

/** What the picker took from the former start, it takes from the new one. */
export function followStart(rule: RecurrenceRule, { from, to }: Move): RecurrenceRule {
  const on = (date: string) => daysOf(rule.frequency ?? 'DAILY', date, monthlyModeOf(rule));
  const isTaken = JSON.stringify({ ...rule, ...on(from) }) === JSON.stringify(rule);
  return {
    ...rule,
    ...(isTaken && on(to)),
    ...(rule.until === monthAfter(from) && { until: monthAfter(to) }),
  };
}

function monthAfter(date: string): string {
  const { year, month } = monthOf(date);
  return dayIn(shiftMonth(year, month, 1), dayOf(date));
}

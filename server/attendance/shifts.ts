/** What a group's rule comes to on one day, by the clock of the group's zone. */

import {
  type ClockConfig,
  DEFAULT_ATTENDANCE_RULE,
  DEFAULT_CLOCK_CONFIG,
  ShiftType,
  type SpecialDate,
} from '../../src/attendance/admin/records';
import { addDays } from '../../src/core/time/calendar';
import { MINUTE } from '../../src/core/time/durations';
import { dateKeyIn, toInstant, toWallTime } from '../../src/core/time/timeZones';
import type { Group } from './books';

/** Instants. */
export interface Span {
  start: number;
  end: number;
}

export interface Shift {
  date: string;
  isWorkDay: boolean;
  /** None on a day off, or where people choose their hours. */
  hours?: Span;
  /** Milliseconds, like the next two: what the group lets pass. */
  lateGrace: number;
  earlyGrace: number;
  required: number;
  rest?: Span;
  overtimeFrom?: number;
  /** Where people clock. */
  config: ClockConfig;
}

export function shiftOn(date: string, group: Group, specialDates: readonly SpecialDate[]): Shift {
  const rule = group.rule ?? DEFAULT_ATTENDANCE_RULE;
  const onThatDay = specialDates.filter(({ specialDate }) => specialDate === date);
  // The group's own goes before the company's.
  const special = onThatDay.find(({ groupId }) => groupId) ?? onThatDay[0];
  const weekday = String(new Date(date).getUTCDay() || 7);
  const isWorkDay = special ? special.needClock === 1 : Boolean(rule.workDays?.includes(weekday));
  const begins = special?.checkInTime ?? rule.checkInTime;

  const at = (time: string) => {
    const isAfterMidnight = rule.isNextDay === 1 && minutesOf(time) < minutesOf(begins);
    const day = Date.parse(isAfterMidnight ? addDays(date, 1) : date);
    return toInstant(day + minutesOf(time) * MINUTE, group.timezone);
  };
  const span = (from: string | null, to: string | null) =>
    from && to ? { start: at(from), end: at(to) } : undefined;
  const isFixed = group.clockType !== ShiftType.FREE;
  const flexible = (minutes: number | null) => (isFixed ? (minutes ?? 0) : 0);

  return {
    date,
    isWorkDay,
    hours:
      isWorkDay && isFixed ? span(begins, special?.checkOutTime ?? rule.checkOutTime) : undefined,
    lateGrace: (group.lateBufferMinutes + flexible(rule.flexibleStartMinutes)) * MINUTE,
    earlyGrace: (group.earlyLeaveBufferMinutes + flexible(rule.flexibleEndMinutes)) * MINUTE,
    required: isWorkDay ? (rule.requiredWorkMinutes ?? 0) * MINUTE : 0,
    rest: span(rule.restStartTime, rule.restEndTime),
    overtimeFrom: rule.overtimeStartTime ? at(rule.overtimeStartTime) : undefined,
    config: group.config ?? DEFAULT_CLOCK_CONFIG,
  };
}

/** Whoever clocks earlier than this before work begins is still at the last shift. */
const EARLIEST = 4 * 60;

/**
 * A clock belongs to the shift that it ends or begins, on whichever side of midnight. Where people
 * choose their hours a day is one of the calendar.
 */
export function workDateAt(instant: number, group: Pick<Group, 'timezone' | 'rule' | 'clockType'>) {
  const { checkInTime, checkOutTime } = group.rule ?? DEFAULT_ATTENDANCE_RULE;
  if (group.clockType === ShiftType.FREE || !checkInTime || !checkOutTime) {
    return dateKeyIn(instant, group.timezone);
  }
  const [begins, ends] = [minutesOf(checkInTime), minutesOf(checkOutTime)];
  const pause = begins - ends + (ends < begins ? 0 : 24 * 60);
  const dayBegins = begins - Math.min(pause / 2, EARLIEST);
  return dateKeyIn(instant - dayBegins * MINUTE, group.timezone);
}

/** The same, where a special date may begin earlier than the others. */
export function shiftDateAt(
  instant: number,
  group: Group,
  specialDates: readonly SpecialDate[],
): string {
  const date = workDateAt(instant, group);
  const next = addDays(date, 1);
  const begins = shiftOn(next, group, specialDates).hours?.start ?? Number.POSITIVE_INFINITY;
  const ended = shiftOn(date, group, specialDates).hours?.end ?? Number.NEGATIVE_INFINITY;
  const isNext = instant >= begins - Math.min((begins - ended) / 2, EARLIEST * MINUTE);
  return isNext ? next : date;
}

export const calendarDay = (date: string, zone: string): Span => ({
  start: toInstant(Date.parse(date), zone),
  end: toInstant(Date.parse(addDays(date, 1)), zone),
});

export const appliesOn = (date: string, { enabledMark, effectiveDate, expireDate }: Group) =>
  enabledMark === 1 && date >= effectiveDate && date <= (expireDate ?? date);

/** "YYYY-MM-DD HH:mm:ss" */
export const wallText = (instant: number, zone: string) =>
  new Date(toWallTime(instant, zone)).toISOString().slice(0, 19).replace('T', ' ');

/** Milliseconds of the span, without the break. */
export function timeWorked({ start, end }: Span, { rest }: Pick<Shift, 'rest'>): number {
  const rested = rest ? Math.min(end, rest.end) - Math.max(start, rest.start) : 0;
  return Math.max(0, end - start - Math.max(0, rested));
}

export function minutesOf(time: string | null | undefined): number {
  const [hours = 0, minutes = 0] = time?.split(':').map(Number) ?? [];
  return hours * 60 + minutes;
}

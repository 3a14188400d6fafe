/** A month of attendance, from whichever form the server gives it. Nothing here throws. */

import { asFields, asNumber, type Fields, isFields } from '../../core/read';
import { toDateKeyFromDate } from '../../core/time/calendar';
import { formatClockDetailTime, normalizeCalendarDate } from '../clockTimes';
import { ClockResultEnum, ClockTypeEnum } from '../records';

export interface CalendarDay {
  date: string;
  isWorkDay: boolean;
  /** Only whether they are there counts. */
  checkIn?: unknown;
  checkOut?: unknown;
  late: boolean;
  clockResult?: number;
  /** "normal", "rest", "leave", "absent", "businessTrip", or whatever else the server says. */
  recordType: unknown;
}

const STATISTICS = [
  'workDays',
  'actualDays',
  'lateTimes',
  'earlyLeaveTimes',
  'absentDays',
  'leaveDays',
  'businessTripDays',
  'overtimeHours',
  'normalHours',
  'totalWorkHours',
  'isLocked',
] as const;

export type AttendanceStatistics = Record<(typeof STATISTICS)[number], number>;

const RECORD_TYPES = new Map<unknown, string>([
  ['正常', 'normal'],
  ['休息', 'rest'],
  ['请假', 'leave'],
  ['旷工', 'absent'],
  ['出差', 'businessTrip'],
]);

/** One day for each date, in the order in which the dates first come. */
export function buildMonthlyCalendar(reply: unknown): CalendarDay[] {
  const days = new Map<string, CalendarDay>();
  for (const entry of entriesOf(reply).filter(isFields)) {
    const isRecord = isPresent(entry.clockType) && isPresent(entry.clockTime);
    const day = isRecord ? dayOfRecord(entry) : normalizeCalendarItem(entry);
    if (!day?.date) continue;
    const known = days.get(day.date);
    days.set(day.date, known ? merge(known, day) : day);
  }
  return [...days.values()];
}

export function normalizeCalendarItem(item: unknown): CalendarDay | null {
  const fields = asFields(item);
  const date = normalizeCalendarDate(
    fields.date ?? fields.clockDate ?? fields.day ?? fields.attendanceDate,
  );
  if (!date) return null;
  const checkIn = fields.checkIn ?? fields.clockIn ?? fields.checkInTime;
  const checkOut = fields.checkOut ?? fields.clockOut ?? fields.checkOutTime;
  const status = fields.recordType ?? fields.status ?? fields.attendanceStatus;
  const recordType = isPresent(checkIn ?? checkOut)
    ? 'normal'
    : (RECORD_TYPES.get(status) ?? status ?? (fields.isWorkDay === false ? 'rest' : 'absent'));
  return {
    date,
    isWorkDay: Boolean(fields.isWorkDay ?? recordType !== 'rest'),
    checkIn,
    checkOut,
    late: Boolean(fields.late),
    clockResult: asNumber(fields.clockResult),
    recordType,
  };
}

/** Some servers send the whole month, and a day that is yet to come has no times either. */
export const isAbsenceAhead = (day: CalendarDay, today: string) =>
  day.recordType === 'absent' && day.date > today;

/** The server's statistics where there are any; else what can be counted from the days. */
export function resolveMonthlySummary(
  statistics: unknown,
  days: readonly CalendarDay[],
  year: number,
  month: number,
): AttendanceStatistics | null {
  if (statistics) return readStatistics(statistics);
  if (days.length === 0) return null;
  const now = new Date();
  const today = toDateKeyFromDate(now);
  const isThisMonth = year === now.getFullYear() && month === now.getMonth() + 1;
  const counted = days.filter(day =>
    isThisMonth ? day.date <= today : !isAbsenceAhead(day, today),
  );
  const ofType = (type: string) => counted.filter(day => day.recordType === type).length;
  return readStatistics({
    workDays: counted.filter(day => day.isWorkDay).length,
    actualDays: ofType('normal'),
    lateTimes: counted.filter(day => day.late).length,
    absentDays: ofType('absent'),
    leaveDays: ofType('leave'),
    businessTripDays: ofType('businessTrip'),
  });
}

function readStatistics(reply: unknown): AttendanceStatistics {
  const figures = STATISTICS.map(name => [name, asNumber(asFields(reply)[name]) ?? 0]);
  return Object.fromEntries(figures) as AttendanceStatistics;
}

/** A list, an object around one, or an object with the dates as keys. */
function entriesOf(reply: unknown): readonly unknown[] {
  if (Array.isArray(reply)) return reply;
  const fields = asFields(reply);
  const list = fields.calendar ?? fields.days ?? fields.records ?? fields.list;
  if (Array.isArray(list)) return list;
  return Object.entries(fields)
    .filter(([key]) => !['year', 'month', 'summary'].includes(key))
    .map(([date, value]) => ({ date, ...asFields(value) }));
}

function dayOfRecord({ clockDate, clockType, clockTime, clockResult }: Fields): CalendarDay {
  const time = formatClockDetailTime(clockTime);
  return {
    date: normalizeCalendarDate(clockDate),
    isWorkDay: true,
    checkIn: clockType === ClockTypeEnum.CHECK_IN ? time : undefined,
    checkOut: clockType === ClockTypeEnum.CHECK_OUT ? time : undefined,
    late: clockResult === ClockResultEnum.LATE,
    clockResult: asNumber(clockResult),
    recordType: 'normal',
  };
}

/** The first times stand, and so does being late; else the later entry has the last word. */
function merge(first: CalendarDay, later: CalendarDay): CalendarDay {
  const checkIn = first.checkIn ?? later.checkIn;
  const checkOut = first.checkOut ?? later.checkOut;
  return {
    date: first.date,
    isWorkDay: first.isWorkDay || later.isWorkDay,
    checkIn,
    checkOut,
    late: first.late || later.late,
    clockResult: first.clockResult === ClockResultEnum.LATE ? first.clockResult : later.clockResult,
    recordType: isPresent(checkIn ?? checkOut) ? 'normal' : later.recordType,
  };
}

const isPresent = (value: unknown) => value !== undefined && value !== null;

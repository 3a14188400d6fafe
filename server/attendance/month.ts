/** A month's calendar and figures, from its shifts and clocks. */
import { ClockResultEnum, ClockTypeEnum } from '../../src/attendance/records';
import { MINUTE } from '../../src/core/time/durations';
import type { Clock } from './books';
import { counts } from './judge';
import { type Shift, timeWorked } from './shifts';

export interface Day {
  date: string;
  /** None where no group's rule held for the person. */
  shift: Shift | undefined;
  clocks: readonly Clock[];
}

/** A working day without a clock is left out until it is over: nobody has missed it yet. */
export function calendarOf(days: readonly Day[], today: string) {
  return days.flatMap(day => {
    const { date, shift } = day;
    const { first, last, isPresent } = attendanceOn(day);
    if (!isPresent && (!shift || (shift.isWorkDay && date >= today))) return [];
    const isWorkDay = shift?.isWorkDay ?? true;
    const late = first?.clockResult === ClockResultEnum.LATE;
    return {
      date,
      isWorkDay,
      status: isPresent ? '正常' : isWorkDay ? '旷工' : '休息',
      checkIn: first?.clockTime,
      checkOut: last?.clockTime,
      late,
      clockResult: (late ? first : (last ?? first))?.clockResult,
    };
  });
}

/** Up to today. */
export function statisticsOf(days: readonly Day[], today: string) {
  const passed = days
    .filter(({ date }) => date <= today)
    .map(day => ({ ...day, ...attendanceOn(day) }));
  type Passed = (typeof passed)[number];
  const sum = (amount: (day: Passed) => number | boolean | undefined) =>
    passed.reduce((total, day) => total + Number(amount(day) ?? 0), 0);
  const hours = (time: (day: Passed) => number) => Math.round(sum(time) / (6 * MINUTE)) / 10;
  return {
    workDays: sum(day => day.shift?.isWorkDay),
    actualDays: sum(day => day.isPresent),
    lateTimes: sum(day => day.first?.clockResult === ClockResultEnum.LATE),
    earlyLeaveTimes: sum(day => day.last?.clockResult === ClockResultEnum.EARLY_LEAVE),
    absentDays: sum(day => day.shift?.isWorkDay && !day.isPresent && day.date < today),
    leaveDays: 0,
    businessTripDays: 0,
    normalHours: hours(day => day.normal),
    overtimeHours: hours(day => day.overtime),
    totalWorkHours: hours(day => day.normal + day.overtime),
    isLocked: 0,
  };
}

function attendanceOn({ shift, clocks }: Day) {
  const valid = clocks.filter(counts);
  const first = valid.find(({ clockType }) => clockType === ClockTypeEnum.CHECK_IN);
  const last = valid.findLast(({ clockType }) => clockType === ClockTypeEnum.CHECK_OUT);
  const [start, end] = first && last ? [first.clockTime, last.clockTime] : [0, 0];
  const worked = timeWorked({ start, end }, shift ?? {});
  // On a day off all of it is overtime, on others only what comes after the shift.
  const overtimeFrom =
    shift?.isWorkDay === false
      ? start
      : Math.max(shift?.overtimeFrom ?? end, shift?.hours?.end ?? start);
  const overtime = timeWorked({ start: Math.max(start, overtimeFrom), end }, shift ?? {});
  const normal = Math.min(worked - overtime, shift?.required ?? worked);
  return { first, last, isPresent: valid.length > 0, normal, overtime };
}

/** One person's attendance at one company, at one moment. */
import {
  DEFAULT_CLOCK_CONFIG,
  DEFAULT_TIMEZONE,
  lacksPlace,
} from '../../src/attendance/admin/records';
import { ClockTypeEnum, type DeviceClockInfo } from '../../src/attendance/records';
import { addDays, daysInMonth, type Month, toDateKey } from '../../src/core/time/calendar';
import { Refusal } from '../replies';
import { type Books, keyOf, type Worker } from './books';
import { counts, judge } from './judge';
import type { Day } from './month';
import { shiftDateAt, workDateAt } from './shifts';
import { shiftsOf } from './stays';

export type TimeClock = ReturnType<typeof timeClockOf>;

/** Days: around the New Year some companies close for weeks. */
const LONGEST_HOLIDAYS = 30;

export function timeClockOf(books: Books, worker: Worker, now: number) {
  const group = books.groups.get(books.memberships.get(keyOf(worker))?.groupId ?? '');
  const timezone = group?.timezone ?? DEFAULT_TIMEZONE;
  const workDate = group
    ? shiftDateAt(now, group, books.specialDatesOf(group))
    : workDateAt(now, { timezone });
  // Whoever has clocked for the next day is in it, though their present group may begin it later.
  const next = addDays(workDate, 1);
  const today = books.clocksOn(worker, next).some(counts) ? next : workDate;
  const shiftOf = shiftsOf(books, worker, today);

  function dayOn(date: string): Day {
    const clocks = books.clocksOn(worker, date);
    return { date, clocks, shift: shiftOf(date, clocks.find(counts)?.clockTime) };
  }
  const config = group?.config ?? DEFAULT_CLOCK_CONFIG;

  return {
    worker,
    timezone,
    config,
    today: dayOn(today),
    dayOn,

    /** The hours under way, else those that come next, if need be after the holidays. */
    comingHours: () =>
      Array.from({ length: LONGEST_HOLIDAYS }, (_, days) => addDays(today, days))
        .map(date => dayOn(date).shift?.hours)
        .find(hours => hours && now < hours.end),

    daysOf: ({ year, month }: Month) =>
      Array.from({ length: daysInMonth(year, month) }, (_, index) =>
        dayOn(toDateKey(year, month, index + 1)),
      ),

    /** The clock as it would be recorded now. Refuses one that can't be made at all. */
    attempt(clockType: number, info: DeviceClockInfo) {
      const { shift, clocks } = dayOn(today);
      const before = clocks.filter(counts);
      if (!group) throw new Refusal('400', '你还没有加入考勤组，请联系管理员');
      if (!shift) throw new Refusal('400', '考勤组未启用或不在有效期内');
      // Whoever is moved at work may still be where they began the day.
      const places = [shift.config, config];
      if (places.every(lacksPlace)) {
        throw new Refusal('400', '考勤组还没有设置打卡地点，请管理员在考勤管理中设置');
      }
      const isCheckIn = (type: number) => type === ClockTypeEnum.CHECK_IN;
      if (isCheckIn(clockType) && before.some(clock => isCheckIn(clock.clockType))) {
        throw new Refusal('400', '今天已经打过上班卡了');
      }
      const verdict = judge({ clockType, at: now, info, before }, shift, places);
      const time = { clockTime: now, clockDate: today, timezone };
      return { ...info, ...verdict, ...time, clockType, isAuto: 0 };
    },
  };
}

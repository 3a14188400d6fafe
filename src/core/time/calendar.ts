/** Days of the device's calendar as keys, "YYYY-MM-DD", which compare and sort as texts. */
import { DAY } from './durations';

/** Sunday first, as `Date` counts them. */
export const WEEKDAY_NAMES = ['日', '一', '二', '三', '四', '五', '六'] as const;

export interface Month {
  year: number;
  /** From 1. */
  month: number;
}

export const twoDigits = (value: number) => String(value).padStart(2, '0');

export const toDateKey = (year: number, month: number, day: number) =>
  `${year}-${twoDigits(month)}-${twoDigits(day)}`;

export function toDateKeyFromDate(time: Date | number): string {
  const date = new Date(time);
  return toDateKey(date.getFullYear(), date.getMonth() + 1, date.getDate());
}

/** "09:30" */
export function toClockTime(time: Date | number): string {
  const date = new Date(time);
  return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}

/** "2026-01-03 09:05" */
export const toDateAndTime = (time: Date | number) =>
  `${toDateKeyFromDate(time)} ${toClockTime(time)}`;

/** A length of time: "05:07", and "75:00" after an hour and a quarter. */
export const toMinutesAndSeconds = (seconds: number) =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(Math.floor(seconds % 60))}`;

/** That day at "HH:mm" or "HH:mm:ss" on the device's clock. */
export const localTime = (dateKey: string, clockTime = '00:00') =>
  new Date(`${dateKey}T${clockTime}`);

/** False also for a day that no month has. */
export const isDateKey = (value: unknown): value is string =>
  typeof value === 'string' &&
  /^\d{4}-/.test(value) &&
  toDateKeyFromDate(localTime(value)) === value;

/** Whole days, however long a change of the clocks makes one of them. */
export const addDays = (dateKey: string, days: number) =>
  new Date(Date.parse(dateKey) + days * DAY).toISOString().slice(0, 10);

export const daysBetween = (from: string, to: string) => (Date.parse(to) - Date.parse(from)) / DAY;

export const monthOf = (dateKey: string): Month => ({
  year: Number(dateKey.slice(0, 4)),
  month: Number(dateKey.slice(5, 7)),
});

export const dayOf = (dateKey: string) => Number(dateKey.slice(8));

export const daysInMonth = (year: number, month: number) => new Date(year, month, 0).getDate();

/** That day of the month, or its last where it is shorter. */
export const dayIn = ({ year, month }: Month, day: number) =>
  toDateKey(year, month, Math.min(day, daysInMonth(year, month)));

export function shiftMonth(year: number, month: number, delta: number): Month {
  const months = year * 12 + month - 1 + delta;
  return { year: Math.floor(months / 12), month: (months % 12) + 1 };
}

/** Whole weeks from Sunday on; null where a day belongs to another month. */
export function buildMonthGrid(year: number, month: number): (string | null)[] {
  const before = new Date(year, month - 1, 1).getDay();
  const days = daysInMonth(year, month);
  return Array.from({ length: Math.ceil((before + days) / 7) * 7 }, (_, cell) => {
    const day = cell - before + 1;
    return day >= 1 && day <= days ? toDateKey(year, month, day) : null;
  });
}

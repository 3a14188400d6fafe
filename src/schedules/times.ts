/** Times of schedules: instants, written with the device's offset. */
import { toClockTime, toDateKeyFromDate, twoDigits } from '../core/time/calendar';
import { DAY } from '../core/time/durations';
import { dateKeyIn, deviceZone } from '../core/time/timeZones';

/** "2025-03-07T09:30:00.000+08:00" */
export function toOffsetISO(time: Date | number | string): string {
  const date = new Date(time);
  const ahead = -date.getTimezoneOffset();
  const [hours, minutes] = [Math.floor(Math.abs(ahead) / 60), Math.abs(ahead) % 60];
  const offset = `${ahead < 0 ? '-' : '+'}${twoDigits(hours)}:${twoDigits(minutes)}`;
  const seconds = date.toISOString().slice(-8, -1);
  return `${toDateKeyFromDate(date)}T${toClockTime(date)}${seconds}${offset}`;
}

interface Placed {
  startsAt: string;
  allDay: boolean;
  timezone: string;
}

/** On whose clock an event is shown: whole days are no days anywhere else. */
export const shownZone = ({ allDay, timezone }: Omit<Placed, 'startsAt'>) =>
  (allDay && timezone) || deviceZone();

/** The day of the calendar on which it stands. */
export const shownDateOf = (event: Placed) => shownDateAt(Date.parse(event.startsAt), event);

/** The last day on which it stands. What ends at midnight has ended on the day before. */
export function lastShownDateOf(event: Placed & { endsAt: string }): string {
  const end = Math.max(Date.parse(event.startsAt), Date.parse(event.endsAt) - 1);
  return shownDateAt(end, event);
}

/** The device's own clock is read as it is: to ask for its zone by name is slow. */
const shownDateAt = (instant: number, { allDay, timezone }: Omit<Placed, 'startsAt'>) =>
  allDay ? dateKeyIn(instant, timezone) : toDateKeyFromDate(instant);

/** What of it falls on one of its days. Less than a day is named whole on the first. */
export function clockTextOn(event: Placed & { endsAt: string }, date = shownDateOf(event)): string {
  const [start, end] = [Date.parse(event.startsAt), Date.parse(event.endsAt)];
  if (event.allDay) return '全天';
  if (date === shownDateOf(event)) {
    return `${toClockTime(start)} ${end - start < DAY ? `- ${toClockTime(end)}` : '开始'}`;
  }
  return date === toDateKeyFromDate(end) ? `${toClockTime(end)} 结束` : '全天';
}

/** The next full or half hour, which may be the one that began this minute. */
export function getNearest30Minutes(time: Date | number = Date.now()): Date {
  const date = new Date(time);
  date.setMinutes(Math.ceil(date.getMinutes() / 30) * 30, 0, 0);
  return date;
}

export const byStart = (one: { startsAt: string }, other: { startsAt: string }) =>
  Date.parse(one.startsAt) - Date.parse(other.startsAt);

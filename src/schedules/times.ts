/** Times of schedules: instants, written with the device's offset. */
import { toClockTime, toDateKeyFromDate, twoDigits } from '../core/time/calendar';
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
export function shownDateOf({ startsAt, allDay, timezone }: Placed): string {
  const start = Date.parse(startsAt);
  return allDay ? dateKeyIn(start, timezone) : toDateKeyFromDate(start);
}

/** The next full or half hour, which may be the one that began this minute. */
export function getNearest30Minutes(time: Date | number = Date.now()): Date {
  const date = new Date(time);
  date.setMinutes(Math.ceil(date.getMinutes() / 30) * 30, 0, 0);
  return date;
}

export const byStart = (one: { startsAt: string }, other: { startsAt: string }) =>
  Date.parse(one.startsAt) - Date.parse(other.startsAt);

import { daysBetween } from '../../core/time/calendar';
import { DAY } from '../../core/time/durations';
import { dateKeyIn, toInstant, toWallTime } from '../../core/time/timeZones';
import { toOffsetISO } from '../times';
import { nextStart, type Series } from './starts';

interface Timed {
  startsAt: string;
  endsAt: string;
  allDay: boolean;
  timezone: string;
}

/** A series as it is on one day of its own zone. Any other event, or without a day: itself. */
export function occurrenceOn<Event extends Timed & { isRecurring: boolean }>(
  event: Event,
  instanceDate?: string,
): Event {
  if (!event.isRecurring || !instanceDate) return event;
  const { timezone } = event;
  const first = Date.parse(event.startsAt);
  const days = daysBetween(dateKeyIn(first, timezone), instanceDate);
  return movedTo(event, toInstant(toWallTime(first, timezone) + days * DAY, timezone));
}

/**
 * Of a series, the occurrence that is under way, else the coming one. `isElsewhere` knows the days
 * that have an exception. A series that is over, or can't be worked out, stays as it is.
 */
export function presentOccurrence<Event extends Timed & Series & { isRecurring: boolean }>(
  event: Event,
  now: number,
  isElsewhere = (_date: string) => false,
): Event {
  if (!event.isRecurring) return event;
  const duration = Date.parse(event.endsAt) - Date.parse(event.startsAt);
  try {
    let start = nextStart(event, now - duration + 1);
    while (start !== undefined && isElsewhere(dateKeyIn(start, event.timezone))) {
      start = nextStart(event, start + 1);
    }
    return start === undefined ? event : movedTo(event, start);
  } catch {
    return event;
  }
}

/** It lasts as long as before; whole days last until the evening, however many hours they have. */
export function movedTo<Event extends Timed>(event: Event, start: number): Event {
  const wall = (instant: number) => toWallTime(instant, event.timezone);
  const [first, firstEnd] = [Date.parse(event.startsAt), Date.parse(event.endsAt)];
  const end = event.allDay
    ? toInstant(wall(start) + wall(firstEnd) - wall(first), event.timezone)
    : start + firstEnd - first;
  return { ...event, startsAt: toOffsetISO(start), endsAt: toOffsetISO(end) };
}

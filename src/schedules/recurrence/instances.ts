/** From what the server lists to what a calendar shows. */

import { logError } from '../../core/log';
import { DAY } from '../../core/time/durations';
import { deviceZone, toInstant, toWallTime } from '../../core/time/timeZones';
import type { ScheduleEvent } from '../schedule';
import { byStart, shownDateOf } from '../times';
import { dateOf } from './move';
import { movedTo } from './occurrence';
import { startsBetween } from './starts';

export interface ScheduleInstance {
  /** With the start and the end of this occurrence. */
  event: ScheduleEvent;
  /** The day of the calendar on which it stands. */
  instanceDate: string;
  isException: boolean;
}

type Time = Date | number | string;

/**
 * In the order of their days, and of their starts on each. An exception takes the place of one
 * occurrence of its series.
 */
export function expandScheduleEvents(
  events: readonly ScheduleEvent[],
  from: Time,
  to: Time,
): ScheduleInstance[] {
  const replaced = new Set(
    events
      .filter(({ isException }) => isException)
      .map(event => `${event.parentEventId} ${event.exceptionDate || dateOf(event)}`),
  );
  return events
    .filter(({ status }) => status === 'active')
    .flatMap(event => expandRecurringEvent(event, from, to))
    .filter(({ event }) => !replaced.has(`${event.id} ${dateOf(event)}`))
    .sort(
      (one, other) =>
        one.instanceDate.localeCompare(other.instanceDate) || byStart(one.event, other.event),
    );
}

/** What does not repeat is its one instance, also outside of the range. */
export function expandRecurringEvent(
  event: ScheduleEvent,
  from: Time,
  to: Time,
): ScheduleInstance[] {
  if (!event.isRecurring || event.isException || !event.recurrenceRule) return [instanceOf(event)];
  const at = (time: Time) => {
    const instant = new Date(time).getTime();
    // The range is one of days, and whole days are those of the event's own zone.
    return event.allDay ? toInstant(toWallTime(instant, deviceZone()), event.timezone) : instant;
  };
  try {
    const starts = startsBetween(event, at(from), at(to));
    return starts.map(start => instanceOf(movedTo(event, start)));
  } catch (error) {
    logError('Failed to expand recurring event:', error);
    return [];
  }
}

/** False for an occurrence whose series has moved or ended since it was listed. */
export function takesPlaceOn(event: ScheduleEvent, instanceDate: string): boolean {
  const day = Date.parse(instanceDate);
  const around = expandRecurringEvent(event, day - DAY, day + 2 * DAY);
  return around.some(instance => getInstanceTzDate(instance) === instanceDate);
}

/** The date by which routes and the server know an occurrence: that of the event's own zone. */
export const getInstanceTzDate = ({ event }: ScheduleInstance) => dateOf(event);

const instanceOf = (event: ScheduleEvent): ScheduleInstance => ({
  event,
  instanceDate: shownDateOf(event),
  isException: event.isException,
});

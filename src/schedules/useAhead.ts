import { useState } from 'react';
import { useToday } from '../core/device/today';
import { localTime } from '../core/time/calendar';
import { DAY } from '../core/time/durations';
import { dateOf } from './recurrence/move';
import { presentOccurrence } from './recurrence/occurrence';
import type { ScheduleEvent } from './schedule';
import { useScheduleList } from './scheduleQueries';
import { byStart, toOffsetISO } from './times';

const AHEAD = 90 * DAY;

/** The calendar from now on, and how a series goes on in it: on some days it is cancelled or moved. */
export function useAhead(enabled: boolean) {
  const [openedAt] = useState(Date.now);
  const query = useScheduleList(toOffsetISO(openedAt), toOffsetISO(openedAt + AHEAD), enabled);
  // A screen that was left open moves on with each answer; to a new day also without one.
  const now = Math.max(openedAt, query.dataUpdatedAt, localTime(useToday()).getTime());
  const exceptionsOf = ({ id }: ScheduleEvent) =>
    query.data?.filter(({ parentEventId }) => parentEventId === id) ?? [];

  /** Its next occurrence in its usual place: those that were moved are events of their own. */
  function presentOf(event: ScheduleEvent): ScheduleEvent {
    const gone = exceptionsOf(event).map(it => it.exceptionDate || dateOf(it));
    return presentOccurrence(event, now, date => gone.includes(date));
  }

  /** Its next occurrence, wherever that has gone. */
  function comingOf(event: ScheduleEvent): ScheduleEvent {
    const usual = presentOf(event);
    const moved = exceptionsOf(event).filter(({ status }) => status === 'active');
    const [next = usual] = [usual, ...moved]
      .filter(({ endsAt }) => Date.parse(endsAt) > now)
      .sort(byStart);
    return next;
  }

  return { query, presentOf, comingOf };
}

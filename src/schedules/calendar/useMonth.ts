import { useMemo } from 'react';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { addDays, dayIn, localTime, type Month } from '../../core/time/calendar';
import { DAY } from '../../core/time/durations';
import { expandScheduleEvents, type ScheduleInstance } from '../recurrence/instances';
import type { ScheduleEvent } from '../schedule';
import { useScheduleList } from '../scheduleQueries';
import { lastShownDateOf, toOffsetISO } from '../times';

/** A month's occurrences; fetched again whenever the screen shows. */
export function useMonth(month: Month) {
  const [firstDay, lastDay] = [dayIn(month, 1), dayIn(month, 31)];
  const query = useScheduleList(
    toOffsetISO(localTime(firstDay)),
    toOffsetISO(localTime(lastDay, '23:59:59')),
  );
  const { data } = query;
  useRefetchOnFocus(query);
  const days = useMemo(() => daysOf(data ?? [], firstDay, lastDay), [data, firstDay, lastDay]);
  return { query, ...days };
}

type Days = ReadonlyMap<string, ScheduleInstance[]>;

/** In the order of time: by the day on which each begins, and by every day on which it lasts. */
export function daysOf(events: readonly ScheduleEvent[], firstDay: string, lastDay: string) {
  const beginning = new Map<string, ScheduleInstance[]>();
  const lasting = new Map<string, ScheduleInstance[]>();
  const add = (days: typeof beginning, date: string, instance: ScheduleInstance) => {
    const day = days.get(date) ?? [];
    day.push(instance);
    days.set(date, day);
  };
  // One of a series may have begun before the month.
  const from = localTime(firstDay).getTime() - longestOf(events);
  for (const instance of expandScheduleEvents(events, from, localTime(lastDay, '23:59:59'))) {
    const { instanceDate: begins, event } = instance;
    const ends = lastShownDateOf(event);
    // Elsewhere, a whole day may reach into this month, and be none of it.
    if (begins > lastDay || ends < firstDay) continue;
    add(beginning, begins, instance);
    let date = begins > firstDay ? begins : firstDay;
    for (; date <= ends && date <= lastDay; date = addDays(date, 1)) add(lasting, date, instance);
  }
  return { beginning: beginning as Days, lasting: lasting as Days };
}

/** Up to a month, or an event that lasts for years would unfold all series as far back. */
function longestOf(events: readonly ScheduleEvent[]): number {
  const durations = events
    .filter(({ isRecurring }) => isRecurring)
    .map(({ startsAt, endsAt }) => Date.parse(endsAt) - Date.parse(startsAt));
  return Math.min(31 * DAY, Math.max(0, ...durations));
}

import { useMemo } from 'react';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { dayIn, localTime, type Month } from '../../core/time/calendar';
import { expandScheduleEvents, type ScheduleInstance } from '../recurrence/instances';
import { useScheduleList } from '../scheduleQueries';
import { toOffsetISO } from '../times';

/** A month's occurrences by their days, in order; fetched again whenever the screen shows. */
export function useMonth(month: Month) {
  const lastDay = dayIn(month, 31);
  const start = toOffsetISO(localTime(dayIn(month, 1)));
  const end = toOffsetISO(localTime(lastDay, '23:59:59'));
  const query = useScheduleList(start, end);
  const { data, refetch } = query;
  useRefetchOnFocus(refetch);

  const days = useMemo(() => {
    const byDate = new Map<string, ScheduleInstance[]>();
    for (const instance of expandScheduleEvents(data ?? [], start, end)) {
      // Further east, a whole day begins while it is still the last of this month.
      if (instance.instanceDate > lastDay) continue;
      const day = byDate.get(instance.instanceDate) ?? [];
      day.push(instance);
      byDate.set(instance.instanceDate, day);
    }
    return byDate;
  }, [data, start, end, lastDay]);
  return { query, days };
}

import { queryOptions } from '@tanstack/react-query';
import { logAndThrow } from '../../core/log';
import type { Month } from '../../core/time/calendar';
import { attendanceApi } from '../attendanceApi';
import { buildMonthlyCalendar } from './calendarDays';

/** Whoever comes here has just clocked, as often as not. */
const ALWAYS_FRESH = { staleTime: 0 };

export const monthQuery = ({ year, month }: Month) =>
  queryOptions({
    queryKey: ['attendance', 'month', year, month],
    async queryFn() {
      const [calendar, statistics] = await Promise.all([
        attendanceApi.getMonthlyCalendar(year, month).catch(logAndThrow('获取月视图失败:')),
        // Without them the summary is counted from the days.
        attendanceApi.getStatistics(year, month).catch(() => null),
      ]);
      return { days: buildMonthlyCalendar(calendar), statistics };
    },
    ...ALWAYS_FRESH,
  });

export const dayQuery = (date: string) =>
  queryOptions({
    queryKey: ['attendance', 'day', date],
    queryFn: () => attendanceApi.getDailyRecords(date).catch(logAndThrow('获取日记录失败:')),
    ...ALWAYS_FRESH,
  });

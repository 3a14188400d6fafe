import { queryOptions } from '@tanstack/react-query';
import { logAndThrow } from '../../core/log';
import { ALWAYS_STALE } from '../../core/query/queryClient';
import type { Month } from '../../core/time/calendar';
import { attendanceApi } from '../attendanceApi';
import { buildMonthlyCalendar } from './calendarDays';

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
    ...ALWAYS_STALE,
  });

export const dayQuery = (date: string) =>
  queryOptions({
    queryKey: ['attendance', 'day', date],
    queryFn: () => attendanceApi.getDailyRecords(date).catch(logAndThrow('获取日记录失败:')),
    ...ALWAYS_STALE,
  });

import { queryOptions } from '@tanstack/react-query';
import { useAuthStore } from '../../auth/authStore';
import type { Month } from '../../core/calendar';
import { attendanceApi } from '../attendanceApi';
import { buildMonthlyCalendar } from './calendarDays';

/** Whoever comes here has just clocked, as often as not. */
const ALWAYS_FRESH = { staleTime: 0 };

/** The requests name the company in a header, and the cache outlasts a change of company. */
const keyOf = (...what: unknown[]) => ['attendance', useAuthStore.getState().tenantId, ...what];

export const monthQuery = ({ year, month }: Month) =>
  queryOptions({
    queryKey: keyOf('month', year, month),
    async queryFn() {
      const [calendar, statistics] = await Promise.all([
        attendanceApi.getMonthlyCalendar(year, month),
        // Without them the summary is counted from the days.
        attendanceApi.getStatistics(year, month).catch(() => null),
      ]);
      return { days: buildMonthlyCalendar(calendar), statistics };
    },
    ...ALWAYS_FRESH,
  });

export const dayQuery = (date: string) =>
  queryOptions({
    queryKey: keyOf('day', date),
    queryFn: () => attendanceApi.getDailyRecords(date),
    ...ALWAYS_FRESH,
  });

import { useEffect } from 'react';
import { useAuthStore } from '../../auth/authStore';
import { onReturnToForeground } from '../../core/device/foreground';
import { onNewDay, useToday } from '../../core/device/today';
import { syncEmitter } from '../../core/events';
import { HOUR } from '../../core/time/durations';
import { appActivity } from '../../platform/system/activity';
import { useAttendanceStore } from './attendanceStore';
import { createRefresh } from './clocking';
import { AttendanceReminderScheduler } from './reminders';
import { summarizeToday } from './today';

/**
 * The member's day, for a screen. As long as that is open, the day is fetched at each return to the
 * app and each change of company, quick clock runs, and the reminders follow the settings and the
 * working hours. In sight it is fetched every hour, since only the service knows when a working day
 * ends; nobody clocks by leaving a screen open.
 */
export function useAttendance() {
  const store = useAttendanceStore();

  useEffect(() => {
    const initialize = createRefresh();
    void initialize();
    const lookAgain = () => {
      if (appActivity.current() !== 'active') return;
      const { fetchTodayStatus, fetchOverview } = useAttendanceStore.getState();
      void Promise.all([fetchTodayStatus(), fetchOverview()]);
    };
    const timer = setInterval(lookAgain, HOUR);
    const ends = [
      () => clearInterval(timer),
      onNewDay(lookAgain),
      syncEmitter.on('backOnline', () => {
        const { hasTodayFailed, loading } = useAttendanceStore.getState();
        // Quick clock waits for the answer that is on its way: overtaken, the day would seem empty to it.
        if (hasTodayFailed && !loading) lookAgain();
      }),
      onReturnToForeground(() => void initialize()),
      useAuthStore.subscribe(({ workspace: { tenantId } }, before) => {
        if (tenantId && tenantId !== before.workspace.tenantId) void initialize();
      }),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, []);

  const { remindEnabled, remindBeforeMinutes } = store.settings ?? {};
  const { checkIn, checkOut } = store.overview?.todayStatus ?? {};
  const hasOverview = store.overview !== null;
  const today = useToday();
  // biome-ignore lint/correctness/useExhaustiveDependencies: hours without a date are those of each day
  useEffect(() => {
    if (remindEnabled === undefined || !hasOverview) return;
    AttendanceReminderScheduler.schedule(remindEnabled, remindBeforeMinutes, { checkIn, checkOut });
  }, [today, remindEnabled, remindBeforeMinutes, hasOverview, checkIn, checkOut]);

  return { ...store, ...summarizeToday(store.todayRecords) };
}

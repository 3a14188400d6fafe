/** The member's day: records, settings and working hours. Only the settings outlive the run. */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { useAuthStore } from '../../auth/authStore';
import { registerSignOutStep } from '../../auth/signOut';
import { latest } from '../../core/async/latest';
import { oneAtATime } from '../../core/async/oneAtATime';
import { jsonStorage } from '../../core/device/keyValue';
import { messageOf } from '../../core/errors';
import { logDebug, logError } from '../../core/log';
import { asFields } from '../../core/read';
import { attendanceApi } from '../attendanceApi';
import {
  type AttendanceOverview,
  type AttendanceSettings,
  type ClockRecord,
  readSettings,
} from '../records';
import { workDateAt } from './today';

interface State {
  todayRecords: readonly ClockRecord[];
  /** Undefined until the server has answered. No records says that there are none only when it is false. */
  hasTodayFailed: boolean | undefined;
  settings: AttendanceSettings | null;
  overview: AttendanceOverview | null;
  /** Today's records are being fetched. */
  loading: boolean;
  /** Why they, or a change of the settings, last failed. */
  error: string | null;
}

/** None of them rejects. The updates resolve to whether the server has taken the change. */
interface Actions {
  fetchTodayStatus(): Promise<void>;
  fetchSettings(): Promise<void>;
  fetchOverview(): Promise<void>;
  updateQuickClock(enabled: boolean): Promise<boolean>;
  updateRemind(enabled: boolean, remindBeforeMinutes?: number): Promise<boolean>;
  clearError(): void;
  reset(): void;
}

const INITIAL: State = {
  todayRecords: [],
  hasTodayFailed: undefined,
  settings: null,
  overview: null,
  loading: false,
  error: null,
};

export const useAttendanceStore = create<State & Actions>()(
  persist(
    (set, get) => {
      /** Counts the resets: what was asked before one belongs to somebody else. */
      let era = 0;
      const today = latest();
      // A fetch that overtook a change would bring the old settings back.
      const inTurn = oneAtATime();

      /** Resolves to whether it succeeded. `ask` resolves to what changes in the store. */
      const run = async (
        ask: () => Promise<Partial<State>>,
        onFailure: (error: unknown) => void,
        asked = era,
      ) => {
        try {
          const changes = asked === era && (await ask());
          if (!changes || asked !== era) return false;
          logDebug('[Attendance]', changes);
          set(changes);
          return true;
        } catch (error) {
          if (asked === era) onFailure(error);
          return false;
        }
      };

      const update = (
        logLine: string,
        send: () => Promise<unknown>,
        changes: Partial<AttendanceSettings>,
      ) => {
        const asked = era;
        const ask = async () => {
          await send();
          logDebug(logLine, changes);
          const { settings } = get();
          // Where the first fetch failed, the rest of them is still to be learned.
          return {
            settings: settings
              ? { ...settings, ...changes }
              : await attendanceApi.getSettings().catch(() => null),
          };
        };
        return inTurn(() =>
          run(ask, error => set({ error: messageOf(error, '更新设置失败') }), asked),
        );
      };

      return {
        ...INITIAL,

        async fetchTodayStatus() {
          const isNewest = today.begin();
          set({ loading: true, error: null });
          const { todayRecords, overview } = get();
          const date = workDateAt(Date.now(), overview);
          // Should the fetch fail, yesterday's check-in must not pass for today's.
          if (todayRecords.some(({ clockDate = '' }) => clockDate < date)) {
            set({ todayRecords: [], hasTodayFailed: undefined });
          }
          const outcome = await attendanceApi.getTodayStatus().then(
            todayRecords => ({ todayRecords }),
            error => ({ error: messageOf(error, '获取打卡状态失败') }),
          );
          logDebug('[Attendance]', outcome);
          if (isNewest()) set({ ...outcome, hasTodayFailed: 'error' in outcome, loading: false });
        },

        async fetchSettings() {
          const asked = era;
          const ask = async () => ({ settings: await attendanceApi.getSettings() });
          await inTurn(() => run(ask, error => logError('获取打卡设置失败:', error), asked));
        },

        async fetchOverview() {
          const ask = async () => ({ overview: await attendanceApi.getOverview() });
          await run(ask, error => logError('获取考勤概览失败:', error));
        },

        updateQuickClock: enabled =>
          update('快捷打卡更新:', () => attendanceApi.updateQuickClock(enabled), {
            quickClockEnabled: Number(enabled),
          }),

        updateRemind: (enabled, remindBeforeMinutes) =>
          update(
            '提醒设置更新:',
            async () => {
              // The two are stored together: a lead time that isn't known yet stays as it is.
              const known = async () => get().settings ?? (await attendanceApi.getSettings());
              const minutes = remindBeforeMinutes ?? (await known())?.remindBeforeMinutes;
              await attendanceApi.updateRemind(enabled, minutes);
            },
            {
              remindEnabled: Number(enabled),
              ...(remindBeforeMinutes !== undefined && { remindBeforeMinutes }),
            },
          ),

        clearError: () => set({ error: null }),

        reset() {
          era += 1;
          today.cancel();
          set(INITIAL);
        },
      };
    },
    {
      name: 'attendance-storage',
      storage: jsonStorage,
      partialize: ({ settings }) => ({ settings }),
      // Older versions kept whatever the server had sent.
      merge: (stored, store) => ({ ...store, settings: readSettings(asFields(stored).settings) }),
    },
  ),
);

registerSignOutStep('考勤', () => useAttendanceStore.getState().reset());

// A check-in at one company must not close the button at the next.
useAuthStore.subscribe((now, before) => {
  const { tenantId } = before.workspace;
  if (now.user && tenantId && now.workspace.tenantId !== tenantId) {
    useAttendanceStore.getState().reset();
  }
});

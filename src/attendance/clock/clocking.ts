/** The ways to clock. Each tells the member itself how it went, and none rejects. */
import { useAuthStore } from '../../auth/authStore';
import { messageOf, RefusedError } from '../../core/errors';
import { logDebug } from '../../core/log';
import { showAlert } from '../../platform/dialogs/alert';
import { confirm } from '../../ui/overlays/confirm';
import { attendanceApi } from '../attendanceApi';
import { formatClockDetailTime } from '../clockTimes';
import {
  type ClockReply,
  ClockResultEnum,
  ClockTypeEnum,
  type DeviceClockInfo,
  getClockMethodLabel,
  getClockResultLabel,
  isNormal,
} from '../records';
import { useAttendanceStore } from './attendanceStore';
import { describeRoughness, getDeviceClockInfo } from './deviceClockInfo';
import { summarizeToday } from './today';

const TRY_LATER = '请稍后重试';
/** Milliseconds between two attempts. Questions and pickers bring the app to the front, too. */
const QUICK_CLOCK_PAUSE = 30_000;

export const checkIn = (info: DeviceClockInfo = {}) =>
  clock(ClockTypeEnum.CHECK_IN, attendanceApi.checkIn, info);

export const checkOut = (info: DeviceClockInfo = {}) =>
  clock(ClockTypeEnum.CHECK_OUT, attendanceApi.checkOut, info);

export async function remoteClock(info: DeviceClockInfo = {}): Promise<ClockReply | null> {
  try {
    const reply = await attendanceApi.remoteClock(info);
    await useAttendanceStore.getState().fetchTodayStatus();
    showAlert('外勤打卡成功', reply ? whenAndHow(reply) : undefined);
    return reply;
  } catch (error) {
    showAlert('外勤打卡失败', messageOf(error, TRY_LATER));
    return null;
  }
}

/** Makes the function that fetches the day and then, for who has asked for it, clocks in silence. */
export function createRefresh(): () => Promise<void> {
  let lastAttempt = Number.NEGATIVE_INFINITY;
  return async () => {
    const { fetchTodayStatus, fetchSettings, fetchOverview } = useAttendanceStore.getState();
    const isSameMember = rememberMember();
    await Promise.all([fetchTodayStatus(), fetchSettings(), fetchOverview()]);

    const { settings, todayRecords } = useAttendanceStore.getState();
    const { hasCheckedIn, hasCheckedOut } = summarizeToday(todayRecords);
    if (settings?.quickClockEnabled !== 1 || (hasCheckedIn && hasCheckedOut)) return;
    if (Date.now() - lastAttempt < QUICK_CLOCK_PAUSE) return;
    lastAttempt = Date.now();
    try {
      const info = await getDeviceClockInfo();
      if (!isSameMember()) return;
      logDebug('[Attendance] Quick clock:', await attendanceApi.quickClock(info));
      await fetchTodayStatus();
    } catch (error) {
      const reason = messageOf(error, '');
      logDebug('[Attendance] Quick clock failed, will retry on next foreground:', reason);
    }
  };
}

/** A position takes seconds to find: by then somebody else may be signed in, or another company. */
export function rememberMember(): () => boolean {
  const { user, workspace } = useAuthStore.getState();
  const { tenantId } = workspace;
  return () => {
    const now = useAuthStore.getState();
    return now.user?.id === user?.id && (!tenantId || now.workspace.tenantId === tenantId);
  };
}

async function clock(
  clockType: number,
  send: (info: DeviceClockInfo) => Promise<ClockReply | null>,
  info: DeviceClockInfo,
): Promise<ClockReply | null> {
  const isSameMember = rememberMember();
  try {
    const validation = await attendanceApi.validateClock(clockType, info);
    if (!validation) throw new Error(TRY_LATER);
    if (!isNormal(validation.clockResult)) {
      const result = `当前打卡结果为: ${validation.clockResultDesc}，是否继续？`;
      const question = [result, await describeRoughness(info)].filter(Boolean).join('\n');
      if (!(await confirm('打卡确认', question, { confirmText: '确认打卡' }))) return null;
    }
    if (!isSameMember()) return null;
    const reply = await send(info).catch(replyLost(clockType, isSameMember));
    await useAttendanceStore.getState().fetchTodayStatus();
    if (reply?.clockResultDesc === getClockResultLabel(ClockResultEnum.INVALID)) {
      showAlert('打卡无效', `${whenAndHow(reply)}\n本次打卡不计入考勤，可以重新打卡`);
    } else {
      const details = reply && `${whenAndHow(reply)}\n结果: ${reply.clockResultDesc}`;
      showAlert('打卡成功', details ?? undefined);
    }
    return reply;
  } catch (error) {
    showAlert('打卡失败', messageOf(error, TRY_LATER));
    // Another phone may have clocked meanwhile.
    if (isSameMember()) await useAttendanceStore.getState().fetchTodayStatus();
    return null;
  }
}

/** Where only the reply was lost, the day has a clock more: that one tells how it went. */
function replyLost(clockType: number, isSameMember: () => boolean) {
  const { todayRecords: before, hasTodayFailed } = useAttendanceStore.getState();
  return async (error: unknown): Promise<ClockReply> => {
    if (error instanceof RefusedError || hasTodayFailed || !isSameMember()) throw error;
    await useAttendanceStore.getState().fetchTodayStatus();
    const made = useAttendanceStore
      .getState()
      .todayRecords.find(
        record => record.clockType === clockType && !before.some(({ id }) => id === record.id),
      );
    if (!made) throw error;
    return {
      clockTime: formatClockDetailTime(made.clockTime),
      clockMethodDesc: getClockMethodLabel(made.clockMethod),
      clockResultDesc: getClockResultLabel(made.clockResult),
    };
  };
}

const whenAndHow = (reply: ClockReply) =>
  `时间: ${reply.clockTime}\n方式: ${reply.clockMethodDesc}`;

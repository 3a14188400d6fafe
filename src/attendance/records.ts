/** What a member's phone and the back end tell each other. Flags are 0 and 1 on both sides. */
import { asList, asNumber, asText, asTexts, isFields } from '../core/read';
import { normalizeCalendarDate } from './clockTimes';

/** What a group accepts: bits, of which several add up. */
export const ClockMethodConfig = { GPS: 1, WIFI: 2, MACHINE: 4 } as const;
/** How one record was made. */
export const ClockMethodRecord = { ...ClockMethodConfig, QUICK: 8 } as const;
export const ClockResultEnum = {
  INVALID: 0,
  NORMAL: 1,
  LATE: 2,
  EARLY_LEAVE: 3,
  REMOTE: 4,
} as const;
export const ClockTypeEnum = { CHECK_IN: 1, CHECK_OUT: 2, REMOTE: 3 } as const;

type Labels = Readonly<Record<number, string>>;

export const ClockMethodLabels: Labels = { 1: 'GPS定位', 2: 'WiFi', 4: '考勤机', 8: '快捷打卡' };
export const ClockResultLabels: Labels = { 0: '无效', 1: '正常', 2: '迟到', 3: '早退', 4: '外勤' };

export const getClockMethodLabel = (method = -1) => ClockMethodLabels[method] ?? '未知';
export const getClockResultLabel = (result = -1) => ClockResultLabels[result] ?? '未知';
/** An invalid clock counts as none: it can be made again. */
export const isValid = (result?: number) => result !== ClockResultEnum.INVALID;
export const isNormal = (result?: number) => result === ClockResultEnum.NORMAL;

export interface ClockRecord {
  id: string;
  clockType?: number;
  /** Epoch milliseconds, or "YYYY-MM-DD HH:mm:ss" by the server's clock. */
  clockTime?: number | string;
  /** The working day to which it belongs. */
  clockDate?: string;
  clockMethod?: number;
  clockResult?: number;
  /** 1: automatic, 2: quick clock. */
  isAuto?: number;
}

/** What a clock is judged by. The phone may have learned none of it. */
export interface DeviceClockInfo {
  lat?: number;
  lng?: number;
  address?: string;
  wifiSsid?: string;
  wifiMac?: string;
}

/** What a clock made now would be recorded as. */
export interface ClockValidation {
  clockResult?: number;
  clockResultDesc: string;
}

export type ClockReply = Record<'clockTime' | 'clockMethodDesc' | 'clockResultDesc', string>;

export interface AttendanceOverview {
  /** By whose clock the company reckons. None where it doesn't say. */
  timezone?: string;
  /** When work begins and ends today: a time of day, or a date with its time. */
  todayStatus?: { checkIn?: string; checkOut?: string };
}

export interface AttendanceSettings {
  quickClockEnabled: number;
  remindEnabled: number;
  remindBeforeMinutes: number;
}

export const DEFAULT_SETTINGS: AttendanceSettings = {
  quickClockEnabled: 0,
  remindEnabled: 0,
  remindBeforeMinutes: 15,
};

/** Minutes: a day. */
export const LONGEST_LEAD_TIME = 1440;

export const normalizeAttendanceRecords = (reply: unknown): ClockRecord[] =>
  asList(reply)
    .filter(isFields)
    .map((fields, index) => ({
      id: asText(fields.id) ?? `#${index}`,
      clockType: asNumber(fields.clockType),
      clockTime: asNumber(fields.clockTime) ?? asText(fields.clockTime),
      clockDate: normalizeCalendarDate(fields.clockDate) || undefined,
      clockMethod: asNumber(fields.clockMethod),
      clockResult: asNumber(fields.clockResult),
      isAuto: asNumber(fields.isAuto),
    }));

export function readValidation(reply: unknown): ClockValidation | null {
  if (!isFields(reply)) return null;
  const clockResult = asNumber(reply.clockResult);
  const clockResultDesc = asText(reply.clockResultDesc) ?? getClockResultLabel(clockResult);
  return { clockResult, clockResultDesc };
}

export const readClockReply = (reply: unknown): ClockReply | null =>
  isFields(reply) ? asTexts(reply, 'clockTime', 'clockMethodDesc', 'clockResultDesc') : null;

export const readOverview = (reply: unknown): AttendanceOverview | null =>
  isFields(reply)
    ? {
        timezone: asText(reply.timezone),
        todayStatus: asTexts(reply.todayStatus, 'checkIn', 'checkOut'),
      }
    : null;

export function readSettings(reply: unknown): AttendanceSettings | null {
  if (!isFields(reply)) return null;
  const read = (name: keyof AttendanceSettings) => asNumber(reply[name]) ?? DEFAULT_SETTINGS[name];
  return {
    quickClockEnabled: read('quickClockEnabled'),
    remindEnabled: read('remindEnabled'),
    remindBeforeMinutes: read('remindBeforeMinutes'),
  };
}

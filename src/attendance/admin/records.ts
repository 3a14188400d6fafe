/**
 * What an administrator keeps. A record may come with more fields than are named here, its own id
 * for one: the readers keep them, and they go back as they came.
 */
import { asFields, asNumber, asText, type Fields } from '../../core/read';
import { ClockMethodConfig } from '../records';

export const ShiftType = { FIXED: 1, FREE: 2 } as const;

export interface GroupFields {
  name: string;
  /** A `ShiftType`. */
  clockType?: number;
  /** The first and the last day, "YYYY-MM-DD". */
  effectiveDate: string;
  expireDate: string | null;
  lateBufferMinutes: number;
  earlyLeaveBufferMinutes: number;
  timezone: string;
  enabledMark: number;
  description: string;
}

export interface AttendanceGroup extends GroupFields {
  id: string;
}

/** Times are "HH:mm". */
export interface AttendanceRule {
  /** "1,2,3": 1 is Monday, 7 Sunday. */
  workDays: string | null;
  checkInTime: string | null;
  checkOutTime: string | null;
  flexibleStartMinutes: number | null;
  flexibleEndMinutes: number | null;
  restStartTime: string | null;
  restEndTime: string | null;
  requiredWorkMinutes: number | null;
  overtimeStartTime: string | null;
  /** The shift crosses midnight. */
  isNextDay: number | null;
  description: string | null;
}

export interface ClockConfig {
  /** Bits of `ClockMethodConfig`. */
  clockMethod: number;
  wifiSsid?: string;
  wifiMac?: string;
  locationAddress?: string;
  /** Degrees, as text. */
  locationLat?: string;
  locationLng?: string;
  /** Metres. */
  locationRange: number;
  allowRemoteClock: number;
}

export interface SpecialDate {
  /** None until it is stored. */
  id?: string;
  /** None for a day of the whole company. */
  groupId?: string;
  specialDate: string;
  name: string;
  dateType: number;
  needClock: number;
  checkInTime?: string;
  checkOutTime?: string;
}

export interface AttendanceMemberUser {
  userId: string;
  realName?: string;
  fullName?: string;
  mobilePhone?: string;
  organize?: string;
}

export interface AttendanceGroupMember extends AttendanceMemberUser {
  enabledMark?: number;
  creatorTime?: string;
}

export const DEFAULT_TIMEZONE = 'Asia/Shanghai';

export const DEFAULT_ATTENDANCE_RULE: AttendanceRule = {
  workDays: '1,2,3,4,5',
  checkInTime: '09:00',
  checkOutTime: '18:00',
  flexibleStartMinutes: 0,
  flexibleEndMinutes: 0,
  restStartTime: '12:00',
  restEndTime: '13:00',
  requiredWorkMinutes: 480,
  overtimeStartTime: '18:30',
  isNextDay: 0,
  description: '',
};

export const DEFAULT_CLOCK_CONFIG: ClockConfig = {
  clockMethod: ClockMethodConfig.GPS,
  locationRange: 500,
  allowRemoteClock: 0,
};

/** No phone can make a valid clock, wherever it is: neither a place nor a network is set. */
export function lacksPlace(config: ClockConfig): boolean {
  const { clockMethod, locationLat, locationLng, wifiSsid, wifiMac, allowRemoteClock } = config;
  const byPlace = (clockMethod & ClockMethodConfig.GPS) !== 0;
  const byNetwork = (clockMethod & ClockMethodConfig.WIFI) !== 0;
  const isSet = (byPlace && locationLat && locationLng) || (byNetwork && (wifiSsid || wifiMac));
  return (byPlace || byNetwork) && !isSet && allowRemoteClock !== 1;
}

export const readGroup = (fields: Fields): AttendanceGroup => ({
  ...fields,
  id: asText(fields.id) ?? '',
  name: asText(fields.name) ?? '',
  clockType: asNumber(fields.clockType),
  effectiveDate: asText(fields.effectiveDate) ?? '',
  expireDate: asText(fields.expireDate) ?? null,
  lateBufferMinutes: asNumber(fields.lateBufferMinutes) ?? 0,
  earlyLeaveBufferMinutes: asNumber(fields.earlyLeaveBufferMinutes) ?? 0,
  timezone: asText(fields.timezone) ?? DEFAULT_TIMEZONE,
  enabledMark: asNumber(fields.enabledMark) ?? 0,
  description: asText(fields.description) ?? '',
});

/** A field that is missing takes its default; one that is null means "none" and stays so. */
export function readRule(reply: unknown): AttendanceRule {
  const fields: Fields = { ...DEFAULT_ATTENDANCE_RULE, ...asFields(reply) };
  const text = (name: keyof AttendanceRule) => asText(fields[name]) ?? null;
  const number = (name: keyof AttendanceRule) => asNumber(fields[name]) ?? null;
  return {
    ...fields,
    workDays: text('workDays'),
    checkInTime: text('checkInTime'),
    checkOutTime: text('checkOutTime'),
    flexibleStartMinutes: number('flexibleStartMinutes'),
    flexibleEndMinutes: number('flexibleEndMinutes'),
    restStartTime: text('restStartTime'),
    restEndTime: text('restEndTime'),
    requiredWorkMinutes: number('requiredWorkMinutes'),
    overtimeStartTime: text('overtimeStartTime'),
    isNextDay: number('isNextDay'),
    description: text('description') ?? '',
  };
}

export function normalizeClockConfig(reply: unknown): ClockConfig {
  const fields: Fields = { ...DEFAULT_CLOCK_CONFIG, ...asFields(reply) };
  return {
    ...fields,
    clockMethod: asNumber(fields.clockMethod) ?? 0,
    wifiSsid: asText(fields.wifiSsid),
    wifiMac: asText(fields.wifiMac),
    locationAddress: asText(fields.locationAddress),
    locationLat: asText(fields.locationLat),
    locationLng: asText(fields.locationLng),
    locationRange: asNumber(fields.locationRange) ?? DEFAULT_CLOCK_CONFIG.locationRange,
    allowRemoteClock: asNumber(fields.allowRemoteClock) ?? 0,
  };
}

export const readSpecialDate = (fields: Fields): SpecialDate => ({
  ...fields,
  id: asText(fields.id),
  groupId: asText(fields.groupId),
  specialDate: asText(fields.specialDate) ?? '',
  name: asText(fields.name) ?? '',
  dateType: asNumber(fields.dateType) ?? 0,
  needClock: asNumber(fields.needClock) ?? 0,
  checkInTime: asText(fields.checkInTime),
  checkOutTime: asText(fields.checkOutTime),
});

export const readMember = (fields: Fields): AttendanceGroupMember => ({
  ...readUser(fields),
  enabledMark: asNumber(fields.enabledMark),
  creatorTime: asText(fields.creatorTime),
});

/** The back end's lists of users name the same things differently. */
export const readUser = (fields: Fields): AttendanceMemberUser => ({
  userId: asText(fields.userId) ?? '',
  realName: asText(fields.realName) ?? asText(fields.nickname),
  fullName: asText(fields.fullName) ?? asText(fields.nickname),
  mobilePhone: asText(fields.mobilePhone) ?? asText(fields.phone),
  organize: asText(fields.organize) ?? asText(fields.deptName),
});

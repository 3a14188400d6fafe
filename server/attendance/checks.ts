/** What an administrator sends is kept only when clocks can be judged by it. */
import {
  type AttendanceRule,
  type ClockConfig,
  type GroupFields,
  normalizeClockConfig,
  readGroup,
  readRule,
  readSpecialDate,
  ShiftType,
  type SpecialDate,
} from '../../src/attendance/admin/records';
import { asNumber, type Fields } from '../../src/core/read';
import { isDateKey, type Month } from '../../src/core/time/calendar';
import { Refusal } from '../replies';
import { minutesOf } from './shifts';

export type Query = Readonly<Record<string, string | undefined>>;

export function check(isSound: unknown, otherwise: string): asserts isSound {
  if (!isSound) throw new Refusal('400', otherwise);
}

export function requireMonth({ year = '', month = '' }: Query): Month {
  check(isDateKey(`${year}-${month.padStart(2, '0')}-01`), '月份不正确');
  return { year: Number(year), month: Number(month) };
}

export function requireGroup(body: Fields): GroupFields {
  const group = readGroup(body);
  const { name, effectiveDate, expireDate, timezone, description } = group;
  const { lateBufferMinutes, earlyLeaveBufferMinutes } = group;
  check(name.trim(), '请输入考勤组名称');
  check([effectiveDate, expireDate ?? effectiveDate].every(isDateKey), '日期不正确');
  check((expireDate ?? effectiveDate) >= effectiveDate, '失效日期不能早于生效日期');
  check(areMinutes(lateBufferMinutes, earlyLeaveBufferMinutes), '宽限时间不正确');
  check(Intl.supportedValuesOf('timeZone').includes(timezone), '时区不正确');
  return {
    name,
    clockType: group.clockType === ShiftType.FREE ? ShiftType.FREE : ShiftType.FIXED,
    effectiveDate,
    expireDate,
    lateBufferMinutes,
    earlyLeaveBufferMinutes,
    timezone,
    enabledMark: Number(group.enabledMark === 1),
    description,
  };
}

export function requireRule(body: Fields): AttendanceRule {
  const rule = readRule(body);
  const { checkInTime, checkOutTime, restStartTime, restEndTime, overtimeStartTime } = rule;
  check(/^[1-7](,[1-7])*$/.test(rule.workDays ?? ''), '请至少选择一个工作日');
  check(
    areTimes(checkInTime, checkOutTime, restStartTime, restEndTime, overtimeStartTime),
    '时间不正确',
  );
  check(
    areMinutes(rule.flexibleStartMinutes, rule.flexibleEndMinutes, rule.requiredWorkMinutes),
    '分钟数不正确',
  );
  check(
    rule.isNextDay === 1 || !checkOutTime || minutesOf(checkInTime) < minutesOf(checkOutTime),
    '下班时间应晚于上班时间',
  );
  return rule;
}

export function requireConfig(body: Fields): ClockConfig {
  const config = normalizeClockConfig(body);
  const { clockMethod, locationLat, locationLng, locationRange } = config;
  const isWithin = (degrees: string | undefined, most: number) =>
    Math.abs(asNumber(degrees ?? 0) ?? Number.NaN) <= most;
  check(clockMethod >= 1 && clockMethod <= 7, '请至少选择一种打卡方式');
  check(isWithin(locationLat, 90) && isWithin(locationLng, 180), '经纬度不正确');
  check(locationRange > 0, '打卡范围不正确');
  return config;
}

export function requireSpecialDate(body: Fields): SpecialDate {
  const date = readSpecialDate(body);
  check(isDateKey(date.specialDate) && date.name.trim(), '请填写日期和名称');
  check(areTimes(date.checkInTime, date.checkOutTime), '时间不正确');
  return date;
}

const areTimes = (...times: (string | null | undefined)[]) =>
  times.every(time => !time || /^([01]\d|2[0-3])(:[0-5]\d){1,2}$/.test(time));

const areMinutes = (...amounts: (number | null)[]) =>
  amounts.every(minutes => minutes === null || (Number.isInteger(minutes) && minutes >= 0));

import { isDateKey, toDateKeyFromDate } from '../../../core/time/calendar';
import { DEFAULT_TIMEZONE, type GroupFields, ShiftType } from '../records';

export const SHIFT_TYPES = [
  { value: ShiftType.FIXED, label: '固定时间上下班' },
  { value: ShiftType.FREE, label: '自由班制' },
] as const;

export const ATTENDANCE_TIMEZONES = [
  { value: 'Asia/Shanghai', label: '中国标准时间 (Asia/Shanghai)' },
  { value: 'Asia/Hong_Kong', label: '中国香港 (Asia/Hong_Kong)' },
  { value: 'Asia/Singapore', label: '新加坡 (Asia/Singapore)' },
  { value: 'Asia/Tokyo', label: '日本 (Asia/Tokyo)' },
];

/** The form's own fields, and none of the others that a listed group may have. */
export const formOf = (group: Partial<GroupFields> = {}): GroupFields & { clockType: number } => ({
  name: group.name ?? '',
  clockType: group.clockType ?? ShiftType.FIXED,
  effectiveDate: group.effectiveDate || toDateKeyFromDate(Date.now()),
  expireDate: group.expireDate ?? null,
  lateBufferMinutes: group.lateBufferMinutes ?? 0,
  earlyLeaveBufferMinutes: group.earlyLeaveBufferMinutes ?? 0,
  timezone: group.timezone ?? DEFAULT_TIMEZONE,
  enabledMark: group.enabledMark ?? 1,
  description: group.description ?? '',
});

export function mistakeInGroup(group: GroupFields): string | undefined {
  const { name, effectiveDate, expireDate } = group;
  if (!name.trim()) return '请输入考勤组名称';
  if (!effectiveDate) return '请选择生效日期';
  if (![effectiveDate, expireDate ?? effectiveDate].every(date => isDateKey(date.slice(0, 10)))) {
    return '请按 YYYY-MM-DD 填写日期';
  }
  if (expireDate && expireDate < effectiveDate) return '失效日期不能早于生效日期';
  return undefined;
}

export function describeGroup(group: GroupFields): string {
  const { label } = SHIFT_TYPES.find(({ value }) => value === group.clockType) ?? SHIFT_TYPES[0];
  return `${label} · 迟到 ${group.lateBufferMinutes} 分钟 / 早退 ${group.earlyLeaveBufferMinutes} 分钟`;
}

/** The choices of the three tabs, and what is checked before they are saved. */
import { ClockMethodConfig } from '../../records';
import type { AttendanceRule, ClockConfig, SpecialDate } from '../records';

export const WORK_DAY_OPTIONS = [...'一二三四五六日'].map((name, index) => ({
  value: String(index + 1),
  label: `周${name}`,
}));

export const CLOCK_METHODS = [
  { bit: ClockMethodConfig.GPS, label: 'GPS定位' },
  { bit: ClockMethodConfig.WIFI, label: 'WiFi打卡' },
  { bit: ClockMethodConfig.MACHINE, label: '考勤机' },
];

export const SPECIAL_DATE_TYPES = [
  { value: 1, label: '法定节假日' },
  { value: 2, label: '调休日' },
  { value: 3, label: '自定义休息日' },
  { value: 4, label: '自定义工作日' },
];

const OWN_WORK_DAY = 4;

/** A working day is one on which people clock: chosen as such, it says so at once. */
export const withDateType = (date: SpecialDate, dateType: number): SpecialDate => ({
  ...date,
  dateType,
  needClock:
    dateType === OWN_WORK_DAY || date.dateType === OWN_WORK_DAY
      ? Number(dateType === OWN_WORK_DAY)
      : date.needClock,
});

export const EMPTY_SPECIAL_DATE: SpecialDate = {
  specialDate: '',
  name: '',
  dateType: 1,
  needClock: 0,
};

export const workDaysOf = ({ workDays }: AttendanceRule) =>
  workDays?.split(',').filter(Boolean) ?? [];

/**
 * What one person has changed. Of what is ticked, only the boxes that they have pressed: a colleague
 * may have pressed others meanwhile.
 */
export type Changes<Stored> = Partial<Stored> & { ticks?: Readonly<Record<string, boolean>> };

export function changedRule(rule: AttendanceRule, changes: Changes<AttendanceRule>) {
  const { ticks = {}, ...fields } = changes;
  const days = WORK_DAY_OPTIONS.map(({ value }) => value);
  const workDays = days.filter(day => ticks[day] ?? workDaysOf(rule).includes(day)).join();
  return { ...rule, ...fields, workDays };
}

export function changedConfig(config: ClockConfig, changes: Changes<ClockConfig>) {
  const { ticks = {}, ...fields } = changes;
  let { clockMethod } = config;
  for (const { bit } of CLOCK_METHODS) {
    if (ticks[bit] !== undefined) clockMethod = (clockMethod & ~bit) | (ticks[bit] ? bit : 0);
  }
  return { ...config, ...fields, clockMethod };
}

export function mistakeInRule(rule: AttendanceRule, hasFixedHours: boolean): string | undefined {
  if (!rule.workDays) return '请至少选择一个工作日';
  if (hasFixedHours && !(rule.checkInTime && rule.checkOutTime)) {
    return '固定班制需要设置上下班时间';
  }
  return undefined;
}

export const formatHHmm = (time = '') => /^\d\d:\d\d/.exec(time)?.[0] ?? '';

export function describeSpecialDate(date: SpecialDate): string {
  const { dateType, needClock, checkInTime, checkOutTime } = date;
  const type = SPECIAL_DATE_TYPES.find(({ value }) => value === dateType)?.label ?? '';
  const times = checkInTime ? ` · ${formatHHmm(checkInTime)}-${formatHHmm(checkOutTime)}` : '';
  return `${type} · 需要打卡:${needClock === 1 ? '是' : '否'}${times}`;
}

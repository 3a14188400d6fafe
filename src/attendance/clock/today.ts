import { DAY, HOUR } from '../../core/time/durations';
import { dateKeyIn, deviceZone, toWallTime } from '../../core/time/timeZones';
import {
  type AttendanceOverview,
  type ClockRecord,
  ClockTypeEnum,
  getClockResultLabel,
  isNormal,
  isValid,
} from '../records';
import { AttendanceReminderScheduler } from './reminders';

/** So long before work begins the day before ends. */
const EARLIEST = 4 * HOUR;
const USUAL_START = 9 * HOUR;

/** The working day, as near as the phone can tell without the service. */
export function workDateAt(now: number, overview: AttendanceOverview | null): string {
  const zone = overview?.timezone ?? deviceZone();
  const start = AttendanceReminderScheduler.parseTime(overview?.todayStatus?.checkIn)?.getTime();
  const startTime = start === undefined ? USUAL_START : toWallTime(start, zone) % DAY;
  return dateKeyIn(now - startTime + EARLIEST, zone);
}

/** The first valid check-in counts, and the last valid check-out; an invalid one only shows. */
export function summarizeToday(records: readonly ClockRecord[]) {
  const ofType = (type: number) => {
    const all = records.filter(({ clockType }) => clockType === type);
    return { valid: all.filter(({ clockResult }) => isValid(clockResult)), last: all.at(-1) };
  };
  const [checkIns, checkOuts] = [ofType(ClockTypeEnum.CHECK_IN), ofType(ClockTypeEnum.CHECK_OUT)];
  return {
    checkInRecord: checkIns.valid[0] ?? checkIns.last,
    checkOutRecord: checkOuts.valid.at(-1) ?? checkOuts.last,
    hasCheckedIn: checkIns.valid.length > 0,
    hasCheckedOut: checkOuts.valid.length > 0,
  };
}

export const getClockStatusLabel = ({ clockResult }: ClockRecord) =>
  clockResult === undefined || isNormal(clockResult)
    ? '已打卡'
    : `${getClockResultLabel(clockResult)}打卡`;

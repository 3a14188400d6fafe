import {
  type ClockRecord,
  ClockTypeEnum,
  getClockResultLabel,
  isNormal,
  isValid,
} from '../records';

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

import { type ClockRecord, ClockTypeEnum, getClockResultLabel, isNormal } from '../records';

/** The first check-in counts, and the last check-out. */
export function summarizeToday(records: readonly ClockRecord[]) {
  const ofType = (type: number) => records.filter(({ clockType }) => clockType === type);
  const checkInRecord = ofType(ClockTypeEnum.CHECK_IN)[0];
  const checkOutRecord = ofType(ClockTypeEnum.CHECK_OUT).pop();
  return {
    checkInRecord,
    checkOutRecord,
    hasCheckedIn: checkInRecord !== undefined,
    hasCheckedOut: checkOutRecord !== undefined,
  };
}

export const getClockStatusLabel = ({ clockResult }: ClockRecord) =>
  clockResult === undefined || isNormal(clockResult)
    ? '已打卡'
    : `${getClockResultLabel(clockResult)}打卡`;

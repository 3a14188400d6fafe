/** What the grid says under a day's number. */

import type { AppTheme } from '../../ui';
import { ClockResultEnum } from '../records';
import { type CalendarDay, isAbsenceAhead } from './calendarDays';

export interface DayMark {
  label: string;
  color(colors: AppTheme['colors']): string;
}

export const MARKS = {
  normal: { label: '正常', color: ({ status }) => status.success },
  late: { label: '迟到', color: ({ status }) => status.danger },
  rest: { label: '休息', color: ({ border }) => border.strong },
  leave: { label: '请假', color: ({ status }) => status.warning },
  businessTrip: { label: '出差', color: ({ action }) => action.accent },
  absent: { label: '旷工', color: ({ status }) => status.danger },
} satisfies Record<string, DayMark>;

const BY_TYPE = new Map<unknown, DayMark>(Object.entries(MARKS));

export function markOf(day: CalendarDay | undefined, today: string): DayMark | undefined {
  if (!day || isAbsenceAhead(day, today)) return undefined;
  if (day.clockResult === ClockResultEnum.LATE) return MARKS.late;
  return BY_TYPE.get(day.recordType || 'rest') ?? { ...MARKS.rest, label: '' };
}

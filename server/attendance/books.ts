/** What the service keeps of attendance. Everything belongs to one tenant. */
import type {
  AttendanceGroup,
  AttendanceRule,
  ClockConfig,
  SpecialDate,
} from '../../src/attendance/admin/records';
import type { AttendanceSettings, DeviceClockInfo } from '../../src/attendance/records';
import { companiesOf } from '../accounts/companies';
import type { Context } from '../context';
import { collection } from '../records/collection';

export interface Group extends AttendanceGroup {
  tenantId: number;
  rule?: AttendanceRule;
  config?: ClockConfig;
  /**
   * What it was before, the earliest first. `until` is the first day on which it was so no more,
   * `changedAt` the moment at which that day's work was last moved, which older ones lack.
   */
  former?: readonly { until: string; changedAt?: number; group: Omit<Group, 'former'> }[];
}

export interface Worker {
  tenantId: number;
  userId: string;
}

/** Nobody is in two groups of one company. */
export interface Membership extends Worker {
  id: string;
  groupId: string;
  joinedAt: number;
}

/** Time that somebody has spent in a group, which is kept as it was when they left. */
export interface Stay {
  group: Group;
  joinedAt: number;
  leftAt?: number;
}

export interface Clock extends DeviceClockInfo {
  id: string;
  clockType: number;
  clockTime: number;
  /** The day of the shift, which may have begun before midnight. */
  clockDate: string;
  /** In which both were reckoned. Older ones lack it. */
  timezone?: string;
  clockMethod: number;
  clockResult: number;
  isAuto: number;
}

export type Books = ReturnType<typeof openBooks>;

export const keyOf = ({ tenantId, userId }: Worker) => `${tenantId} ${userId}`;

export function openBooks(context: Context) {
  const { database } = context;
  const days = collection<{ id: string; clocks: Clock[] }>(database, 'attendance_days');
  const clocksOn = (worker: Worker, date: string) =>
    days.get(`${keyOf(worker)} ${date}`)?.clocks ?? [];
  const specialDates = collection<SpecialDate & { id: string; tenantId: number }>(
    database,
    'attendance_special_dates',
    { owner: 'tenantId' },
  );
  return {
    groups: collection<Group>(database, 'attendance_groups', { owner: 'tenantId' }),
    /** By `keyOf`, as are the next two. */
    memberships: collection<Membership>(database, 'attendance_members'),
    formerStays: collection<{ id: string; stays: readonly Stay[] }>(
      database,
      'attendance_former_members',
    ),
    settings: collection<AttendanceSettings & { id: string }>(database, 'attendance_settings'),
    specialDates,

    /** Whoever has left the company stays in the group, and is in it again once taken back. */
    absencesOf: ({ tenantId, userId }: Worker) => companiesOf(context).absencesOf(tenantId, userId),

    /** The group's own and the whole company's. */
    specialDatesOf: ({ id, tenantId }: Group) =>
      specialDates.of(tenantId).filter(date => (date.groupId ?? id) === id),

    /** The earliest first. */
    clocksOn,

    addClock(worker: Worker, clock: Clock): void {
      const { clockDate } = clock;
      const clocks = [...clocksOn(worker, clockDate), clock];
      days.put({ id: `${keyOf(worker)} ${clockDate}`, clocks });
    },
  };
}

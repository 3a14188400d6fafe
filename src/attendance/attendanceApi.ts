/** Attendance at the SaaS back end. Months count from 1, dates are "YYYY-MM-DD". */
import { flowableHttp } from '../auth/http/flowableHttp';
import { path } from '../core/path';
import { asFields, asList, type Fields, isFields } from '../core/read';
import {
  type AttendanceRule,
  type ClockConfig,
  type GroupFields,
  normalizeClockConfig,
  readGroup,
  readMember,
  readRule,
  readSpecialDate,
  readUser,
  type SpecialDate,
} from './admin/records';
import {
  DEFAULT_SETTINGS,
  type DeviceClockInfo,
  normalizeAttendanceRecords,
  readClockReply,
  readOverview,
  readSettings,
  readValidation,
} from './records';

const GROUP = '/admin/attendance/group';
const RULE = '/admin/attendance/rule';
const OWN = '/api/attendance';
/** In an address: servers refuse one of more than 8 KB. */
const MOST_IDS = 200;

export const attendanceApi = {
  getTodayStatus: () => get(`${OWN}/clock/today`).then(normalizeAttendanceRecords),
  validateClock: (clockType: number, info: DeviceClockInfo) =>
    post(`${OWN}/clock/validate`, info, { clockType }).then(readValidation),
  checkIn: (info: DeviceClockInfo) => post(`${OWN}/clock/check-in`, info).then(readClockReply),
  checkOut: (info: DeviceClockInfo) => post(`${OWN}/clock/check-out`, info).then(readClockReply),
  remoteClock: (info: DeviceClockInfo) => post(`${OWN}/clock/remote`, info).then(readClockReply),
  /** The server decides which clock it is. */
  quickClock: (info: DeviceClockInfo) => post(`${OWN}/clock/quick`, info),
  getClockConfig: () => get(`${OWN}/clock/config`),

  getDailyRecords: (date: string) =>
    get(`${OWN}/records/daily`, { date }).then(normalizeAttendanceRecords),
  /** The reply has many forms: `buildMonthlyCalendar` reads them. */
  getMonthlyCalendar: (year: number, month: number) =>
    get(`${OWN}/records/monthly`, { year, month }),
  getStatistics: (year: number, month: number) => get(`${OWN}/records/statistics`, { year, month }),
  getOverview: () => get(`${OWN}/records/overview`).then(readOverview),

  getSettings: () => get(`${OWN}/settings`).then(readSettings),
  updateQuickClock: (enabled: boolean) =>
    put(`${OWN}/settings/quick-clock`, undefined, { enabled }),
  updateRemind: (enabled: boolean, beforeMinutes = DEFAULT_SETTINGS.remindBeforeMinutes) =>
    put(`${OWN}/settings/remind`, undefined, { enabled, beforeMinutes }),

  getAdminGroups: async (page = 1, size = 20) =>
    itemsOf(asFields(await get(`${GROUP}/page`, { page, size })).records).map(readGroup),
  createAdminGroup: (group: GroupFields) => post(GROUP, group),
  updateAdminGroup: async (id: string, group: GroupFields) => put(at(GROUP, id), group),
  deleteAdminGroup: async (id: string) => flowableHttp.delete(at(GROUP, id)),

  /** The defaults for a group that has none; so too its ways to clock. */
  getAdminRule: async (groupId: string) => get(at(RULE, groupId)).then(readRule),
  saveAdminRule: (rule: AttendanceRule & { groupId: string }) => post(`${RULE}/save`, rule),
  getAdminClockConfig: async (groupId: string) =>
    get(at(`${RULE}/clock-config`, groupId)).then(normalizeClockConfig),
  saveAdminClockConfig: (config: ClockConfig & { groupId: string }) =>
    post(`${RULE}/clock-config`, config),

  getAdminSpecialDates: async (groupId: string, year: number, month: number) =>
    itemsOf(await get(`${RULE}/special-dates`, { groupId, year, month })).map(readSpecialDate),
  saveAdminSpecialDates: (dates: SpecialDate[]) => post(`${RULE}/special-dates/batch`, dates),
  deleteAdminSpecialDate: async (id: string) =>
    flowableHttp.delete(at(`${RULE}/special-dates`, id)),

  async getAdminGroupMembers(groupId: string) {
    const reply = await get(`${at(GROUP, groupId)}/members`);
    if (reply === null || reply === undefined) throw new Error('The reply holds nothing');
    return itemsOf(reply).map(readMember);
  },
  async getAdminMemberUsers(userIds: readonly string[]) {
    const { list } = asFields(await post('/permission/Users/getUserList', { userId: userIds }));
    return requireItems(list ?? []).map(user => readUser({ ...user, userId: user.id }));
  },
  addAdminGroupMembers: (groupId: string, userIds: readonly string[]) =>
    post(`${GROUP}/members/batch-add`, userIds, { groupId }),
  removeAdminGroupMembers: (groupId: string, userIds: readonly string[]) =>
    post(`${GROUP}/members/batch-remove`, userIds, { groupId }),
  async getAdminUnassignedUsers(excludeIds: readonly string[]) {
    const query = { excludeIds: excludeIds.slice(0, MOST_IDS).join(',') || undefined };
    const users = requireItems(await get(`${GROUP}/unassigned/users`, query)).map(readUser);
    const excluded = new Set(excludeIds);
    return users.filter(({ userId }) => !excluded.has(userId));
  },
};

const get = (url: string, params?: object) => flowableHttp.get<unknown>(url, { params });
const post = (url: string, body: object, params?: object) =>
  flowableHttp.post<unknown>(url, body, { params });
const put = (url: string, body?: object, params?: object) =>
  flowableHttp.put<unknown>(url, body, { params });

const at = (collection: string, id: string) => collection + path`/${id}`;

const itemsOf = (list: unknown): Fields[] => asList(list).filter(isFields);

function requireItems(list: unknown): Fields[] {
  if (!Array.isArray(list)) throw new Error('The reply holds no list');
  return itemsOf(list);
}

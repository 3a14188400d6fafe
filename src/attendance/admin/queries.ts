import { type QueryKey, queryOptions } from '@tanstack/react-query';
import { logWarn } from '../../core/log';
import { pagedQuery } from '../../core/query/pagedQuery';
import { queryClient } from '../../core/query/queryClient';
import type { Month } from '../../core/time/calendar';
import { attendanceApi } from '../attendanceApi';
import type { AttendanceGroup, AttendanceGroupMember } from './records';

/** What is edited and sent back whole is fetched at every opening, and a failure is told at once. */
const FOR_ONE_OPENING = { gcTime: 0, retry: false, refetchOnReconnect: false } as const;

export const groupsQuery = {
  ...pagedQuery(['attendance', 'groups'], async ({ pageNo, pageSize }) => ({
    data: await attendanceApi.getAdminGroups(pageNo, pageSize),
  })),
  ...FOR_ONE_OPENING,
};

/** After a change. Should the new list not come, the old one would look as if nothing had been done. */
const reload = (queryKey: QueryKey) =>
  queryClient
    .invalidateQueries({ queryKey }, { throwOnError: true })
    .catch(() => queryClient.resetQueries({ queryKey }));

export const reloadGroups = () => reload(groupsQuery.queryKey);
export const reloadMembers = (groupId: string) => reload(membersQuery(groupId).queryKey);
/** Of whichever month shows: a date can move from one to another. */
export const reloadSpecialDates = () => reload(['attendance', 'specialDates']);

/** As it is by now, or a rejection: a colleague may have changed it since the list was read. */
export async function refreshed(group: AttendanceGroup): Promise<AttendanceGroup> {
  await queryClient.invalidateQueries({ queryKey: groupsQuery.queryKey }, { throwOnError: true });
  const pages = queryClient.getQueryData(groupsQuery.queryKey)?.pages ?? [];
  return pages.flatMap(({ data }) => data).find(({ id }) => id === group.id) ?? group;
}

/** All or nothing: nobody edits a group of which a part is unknown. */
export const ruleSettingsQuery = (groupId: string, { year, month }: Month) =>
  queryOptions({
    queryKey: ['attendance', 'ruleSettings', groupId, year, month],
    async queryFn() {
      const [rule, config] = await Promise.all([
        attendanceApi.getAdminRule(groupId),
        attendanceApi.getAdminClockConfig(groupId),
        queryClient.fetchQuery(specialDatesQuery(groupId, { year, month })),
      ]);
      return { rule, config };
    },
    ...FOR_ONE_OPENING,
  });

export const clockConfigQuery = (groupId: string) =>
  queryOptions({
    queryKey: ['attendance', 'clockConfig', groupId],
    queryFn: () => attendanceApi.getAdminClockConfig(groupId),
    ...FOR_ONE_OPENING,
  });

export const specialDatesQuery = (groupId: string, { year, month }: Month) =>
  queryOptions({
    queryKey: ['attendance', 'specialDates', groupId, year, month],
    queryFn: () => attendanceApi.getAdminSpecialDates(groupId, year, month),
    ...FOR_ONE_OPENING,
  });

export const membersQuery = (groupId: string) =>
  queryOptions({
    queryKey: ['attendance', 'members', groupId],
    async queryFn(): Promise<AttendanceGroupMember[]> {
      const members = await attendanceApi.getAdminGroupMembers(groupId);
      if (members.length === 0) return [];
      const users = await attendanceApi
        .getAdminMemberUsers(members.map(({ userId }) => userId))
        // They go by their ids then.
        .catch(error => logWarn('[Attendance] No details of the members:', error));
      const details = new Map(users?.map(user => [user.userId, user]));
      return members.map(member => ({ ...member, ...details.get(member.userId) }));
    },
    ...FOR_ONE_OPENING,
  });

export const candidatesQuery = (memberIds: readonly string[]) =>
  queryOptions({
    queryKey: ['attendance', 'candidates', memberIds],
    queryFn: () => attendanceApi.getAdminUnassignedUsers(memberIds),
    ...FOR_ONE_OPENING,
  });

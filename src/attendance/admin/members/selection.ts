import type { AttendanceMemberUser } from '../records';

export const SEARCH_HINT = '搜索姓名、手机号或部门';

const DETAILS = ['realName', 'fullName', 'mobilePhone', 'organize'] as const;

export const shownName = (user: AttendanceMemberUser) =>
  user.realName ?? user.fullName ?? user.userId;

/** Members can be found by their id as well, since their rows show it. */
export function matching<User extends AttendanceMemberUser>(
  users: readonly User[],
  search: string,
  { byId = false } = {},
): readonly User[] {
  const keyword = search.trim().toLowerCase();
  if (!keyword) return users;
  const names = byId ? ([...DETAILS, 'userId'] as const) : DETAILS;
  return users.filter(user => names.some(name => user[name]?.toLowerCase().includes(keyword)));
}

export const areAllIn = (selection: readonly string[], ids: readonly string[]) =>
  ids.length > 0 && ids.every(id => selection.includes(id));

/** Takes them out when all are in; else adds those that are missing. */
export const toggle = (selection: readonly string[], ids: readonly string[]) =>
  areAllIn(selection, ids)
    ? selection.filter(id => !ids.includes(id))
    : [...new Set([...selection, ...ids])];

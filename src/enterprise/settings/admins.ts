import { queryClient } from '../../core/query/queryClient';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { EnterpriseMember, OrganizationAdminList } from '../../im/organizations/records';
import { invalidate, visitQuery } from '../queries';

export const adminsQuery = (organizationId: string) =>
  visitQuery('admins', organizationId, enterpriseApi.getOrganizationAdminList);

export const adminName = ({ name, userNickname, userId }: OrganizationAdminList['owner']) =>
  name || userNickname || userId;

/** The old list goes at once: should the new one not come, it must not look as if nothing was done. */
export async function setAdmin(organizationId: string, member: EnterpriseMember, role: 0 | 1) {
  await enterpriseApi.setOrganizationAdmin(organizationId, member.id, role);
  void queryClient.resetQueries({ queryKey: adminsQuery(organizationId).queryKey });
  void invalidate('members');
}

/** Who has no role yet. The search is taken as typed. */
export function adminCandidates(
  members: readonly EnterpriseMember[],
  { owner, admins }: OrganizationAdminList,
  search: string,
): EnterpriseMember[] {
  const taken = new Set([owner, ...admins].map(({ userId }) => userId));
  return members.filter(
    ({ name, userNickname, userId }) =>
      !taken.has(userId) && [name, userNickname, userId].some(text => text.includes(search)),
  );
}

/** What changes departments and members. Each has the lists that it touches read again. */
import { queryClient } from '../../core/query/queryClient';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { Department, EnterpriseMember } from '../../im/organizations/records';
import { departmentsQuery, invalidate, membersQuery } from '../queries';

/** Also after a failure: a colleague was quicker, or only the reply was lost. */
async function andReadAgain(change: Promise<unknown>, ...lists: Parameters<typeof invalidate>) {
  try {
    await change;
  } finally {
    void invalidate(...lists);
  }
}

export const saveDepartment = (department: Parameters<typeof enterpriseApi.editDepartment>[0]) =>
  andReadAgain(enterpriseApi.editDepartment(department), 'departments', 'department');

/** An empty `userId` leaves the department without a head. */
export async function setHead(organizationId: string, department: Department, userId: string) {
  const { id } = department;
  // A colleague may have renamed it since the list was read.
  const newest = await enterpriseApi.getDepartments(organizationId);
  const { name } = newest.find(one => one.id === id) ?? department;
  await saveDepartment({ id, name, organizationId, userId });
  // The switch of the member's page shows this, and must not wait for the new list.
  const members = queryClient.getQueryData(membersQuery(organizationId).queryKey);
  const member = members?.find(one => one.userId === userId);
  const userNickname = member?.userNickname || member?.name || '';
  const head = { userId, userNickname, userAvatar: member?.userAvatar ?? '' };
  queryClient.setQueryData(departmentsQuery(organizationId).queryKey, departments =>
    departments?.map(one => (one.id === id ? { ...one, ...head } : one)),
  );
}

export const saveMember = (member: Parameters<typeof enterpriseApi.editMember>[0]) =>
  andReadAgain(enterpriseApi.editMember(member), 'members');

type MemberChange = Partial<Pick<EnterpriseMember, 'departmentId' | 'name' | 'phone'>>;

/** The rest stays as it is by now: a colleague may have changed it. */
async function edit(member: EnterpriseMember, { departmentId, ...change }: MemberChange) {
  const { id, userId, organizationId } = member;
  // Who is changed together with others shares one request.
  const newest = departmentId ? [] : await queryClient.fetchQuery(membersQuery(organizationId));
  const place = departmentId || newest.find(one => one.id === id)?.departmentId;
  const edited = { id, userId, organizationId, departmentId: place || undefined, ...change };
  await enterpriseApi.editMember(edited);
}

/** The member's page opens with what the list says, and must not wait for the new one. */
function showInList(
  organizationId: string,
  changed: readonly EnterpriseMember[],
  change: MemberChange,
) {
  const ids = new Set(changed.map(({ id }) => id));
  queryClient.setQueryData(membersQuery(organizationId).queryKey, members =>
    members?.map(one => (ids.has(one.id) ? { ...one, ...change } : one)),
  );
}

export async function changeMember(member: EnterpriseMember, change: MemberChange) {
  await andReadAgain(edit(member, change), 'members');
  showInList(member.organizationId, [member], change);
}

export const removeMember = ({ id }: EnterpriseMember) =>
  andReadAgain(enterpriseApi.deleteMember(id), 'members', 'departments', 'department');

/** One request for each, all at once; one that fails stops no other. What is empty stays as it is. */
export async function editMembers(
  organizationId: string,
  members: readonly EnterpriseMember[],
  { departmentId, name, phone }: MemberChange,
) {
  const change = {
    ...(departmentId && { departmentId }),
    ...(name && { name }),
    ...(phone && { phone }),
  };
  const outcomes = await Promise.allSettled(
    members.map(member => edit({ ...member, organizationId }, change)),
  );
  void invalidate('members', 'departments');
  const changed = members.filter((_, place) => outcomes[place]?.status === 'fulfilled');
  showInList(organizationId, changed, change);
  return { succeeded: changed.length, failed: members.length - changed.length };
}

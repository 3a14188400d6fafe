/** Brings the user's groups and their members from the server into the store and the database. */

import { ownUserId } from '../../auth/ownUser';
import { latest } from '../../core/async/latest';
import { groupDAO } from '../../storage';
import { isApplicationBotUser, OPEN_BOT_ROLE_ID } from '../people/bots';
import { groupApi } from './groupApi';
import { useGroupStore } from './groupStore';
import { type GroupMember, groupToRow, memberToRow } from './groups';

/** A list asked for later knows more, for instance of a group that was just created. */
const requests = latest();

/** Groups that the list no longer holds are removed. Rejects when the list can't be had. */
export async function refreshGroups(): Promise<void> {
  const isLatest = requests.begin();
  const userId = ownUserId();
  const groups = await groupApi.getMyGroupList();
  if (!isLatest() || ownUserId() !== userId) return;
  useGroupStore.getState().setGroups(groups);

  await groupDAO.batchUpsertGroups(groups.map(group => ({ ...groupToRow(group), id: group.id })));
  const listed = new Set(groups.map(group => group.id));
  for (const { id } of await groupDAO.getAllGroups()) {
    if (!listed.has(id)) await groupDAO.deleteGroup(id);
  }
}

const MEMBER_PAGE = 100;

/** All members of a group. Rejects when they can't be had. */
export async function loadGroupMembers(groupId: string): Promise<GroupMember[]> {
  const userId = ownUserId();
  const loaded: GroupMember[] = [];
  for (let page = 1; loaded.length === (page - 1) * MEMBER_PAGE; page += 1) {
    loaded.push(...(await groupApi.getGroupMember(groupId, page, MEMBER_PAGE)));
  }
  if (ownUserId() !== userId) return [];
  const { groups, setGroupMembers } = useGroupStore.getState();
  const owner = groups.find(({ id }) => id === groupId)?.owner;
  const members = loaded.map(member => withRole(member, owner));
  setGroupMembers(groupId, members);

  await groupDAO.deleteMembersByGroup(groupId);
  await groupDAO.batchUpsertMembers(members.map(member => memberToRow(groupId, member)));
  return members;
}

function withRole(member: GroupMember, owner: string | undefined): GroupMember {
  const isApplicationBot = isApplicationBotUser(member.userId, member.roleId);
  return {
    ...member,
    isOwner: owner ? member.userId === owner : member.isOwner,
    roleId: isApplicationBot ? OPEN_BOT_ROLE_ID : member.roleId,
    isApplicationBot,
  };
}

/** Brings the user's groups and their members from the server into the store and the database. */

import { ownUserId } from '../../auth/ownUser';
import { isRefusal } from '../../core/errors';
import { logAndThrow, logDebug, logWarn } from '../../core/log';
import { groupDAO, sessionDAO } from '../../storage';
import { isApplicationBotUser, OPEN_BOT_ROLE_ID } from '../people/bots';
import { groupApi } from './groupApi';
import { findGroup, groupAnswers, inTurn, useGroupStore } from './groupStore';
import { type Group, type GroupMember, groupFromRow, groupToRow, memberToRow } from './groups';

/** A list asked for later knows more, for instance of a group that was just created. */
let newest = Promise.resolve();

/**
 * Resolves when the store has a list that is no older than this call; groups that it no longer holds
 * are removed. Rejects when the list can't be had.
 */
export function refreshGroups(): Promise<void> {
  const userId = ownUserId();
  const ask = () => groupApi.getMyGroupList().catch(logAndThrow('[useGroup] loadMyGroups failed:'));
  const refresh: Promise<void> = groupAnswers.take(ask, groups => {
    if (ownUserId() !== userId) return;
    return refresh === newest ? keepGroups(groups) : newest;
  });
  newest = refresh;
  const { setLoading } = useGroupStore.getState();
  setLoading(true);
  const end = () => refresh === newest && setLoading(false);
  refresh.then(end, end);
  return refresh;
}

/** For the start of a session: the first synchronisation may take minutes, and nobody waits for it. */
export function preloadGroups(): void {
  // A failure is logged, and the connection asks again.
  if (useGroupStore.getState().groups.length === 0) refreshGroups().catch(() => {});
}

async function keepGroups(groups: readonly Group[]): Promise<void> {
  // First in turn: what changes as soon as the list shows is stored behind it.
  const storing = inTurn(() => persistGroups(groups));
  const { groupMembers, removeGroup } = useGroupStore.getState();
  const listed = new Set(groups.map(group => group.id));
  for (const id of Object.keys(groupMembers)) if (!listed.has(id)) removeGroup(id);
  useGroupStore.getState().setGroups(groups);
  for (const { id, memberCount } of groups) {
    // A failure is logged, and the next list asks again.
    if (isOutdated(groupMembers[id], memberCount)) loadGroupMembers(id).catch(() => {});
  }
  // The store has them: whoever waits for the list can go on.
  await storing.catch(error => logWarn('[useGroup] persist groups failed:', error));
}

/** Not every push says who came into a group, or by which name, and none reaches a phone that is away. */
const isOutdated = (members: readonly GroupMember[] = [], memberCount = members.length) =>
  members.length > 0 &&
  (members.length !== memberCount ||
    // Some people have no name, and the server's own list says no more of them.
    members.some(member => !member.userNickname && member.isApplicationBot === undefined));

async function persistGroups(groups: readonly Group[]): Promise<void> {
  await groupDAO.batchUpsertGroups(groups.map(group => ({ ...groupToRow(group), id: group.id })));
  for (const { id } of await groupDAO.getAllGroups()) {
    if (!groups.some(group => group.id === id)) await groupDAO.deleteGroup(id);
  }
}

/**
 * Brings a group and its members into the store and makes it the current one. Resolves without them
 * when the user is in no such group; rejects when the server can't be asked, leaving what this device
 * knows of the group.
 */
export async function openGroup(groupId: string): Promise<void> {
  try {
    if (!findGroup(groupId)) await refreshGroups();
  } catch (error) {
    const known = await recallGroup(groupId);
    if (known) {
      useGroupStore.getState().upsertGroup(known);
      useGroupStore.getState().setCurrentGroup(known);
    }
    throw error;
  }
  const group = findGroup(groupId);
  if (!group) return;
  useGroupStore.getState().setCurrentGroup(group);
  try {
    await loadGroupMembers(groupId);
  } catch (error) {
    // The user may have left it while this phone heard nothing.
    if (isRefusal(error)) await refreshGroups();
    throw error;
  }
}

async function recallGroup(id: string): Promise<Group | undefined> {
  const row = await groupDAO.getGroupById(id);
  if (row) return groupFromRow(row);
  const session = await sessionDAO
    .getSessionByGroupId(ownUserId(), id)
    .catch(error => logWarn('[useGroup] session group fallback failed:', error));
  if (!session) return undefined;
  return { id, groupName: session.nickname || id, owner: '', avatar: session.avatar || undefined };
}

/** All members of a group. Rejects when they can't be had. */
export async function loadGroupMembers(groupId: string): Promise<GroupMember[]> {
  const userId = ownUserId();
  const ask = () => fetchMembers(groupId).catch(logAndThrow('[useGroup] loadGroupMembers failed:'));
  const members = await groupAnswers.take(ask, loaded => {
    logDebug(`[useGroup] loadGroupMembers groupId=${groupId} count=${loaded.length}`);
    if (ownUserId() !== userId) return undefined;
    const owner = findGroup(groupId)?.owner;
    const withRoles = loaded.map(member => withRole(member, owner));
    useGroupStore.getState().setGroupMembers(groupId, withRoles);
    return withRoles;
  });
  if (!members) return [];
  await inTurn(async () => {
    await groupDAO.deleteMembersByGroup(groupId);
    await groupDAO.batchUpsertMembers(members.map(member => memberToRow(groupId, member)));
  }).catch(error => logWarn('[useGroup] persist members failed:', error));
  return members;
}

async function fetchMembers(groupId: string): Promise<GroupMember[]> {
  const members = new Map<string, GroupMember>();
  for (let pageNo = 1; ; pageNo += 1) {
    const { data, isLast } = await groupApi.getGroupMember(groupId, pageNo);
    const known = members.size;
    for (const member of data) members.set(member.userId, member);
    // A server that knows no pages gives the same list each time.
    if (isLast || members.size === known) return [...members.values()];
  }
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

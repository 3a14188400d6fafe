/**
 * What the user does to groups. Each command resolves when the server has acknowledged it and its
 * effect shows here, and rejects otherwise: the screen that gave it says so. The server pushes the
 * same change as well; whichever comes second changes nothing.
 */
import { ownUserId } from '../../auth/ownUser';
import { syncEmitter } from '../../core/events';
import { logAndThrow, logWarn } from '../../core/log';
import { MsgTypeCode } from '../../core/messages/kinds';
import { sessionDAO } from '../../storage';
import { getGlobalTCPManager as connection } from '../connection/coordinator';
import { groupApi } from './groupApi';
import type { GroupEvent } from './groupChanges';
import { findGroup, useGroupStore } from './groupStore';
import { loadGroupMembers, refreshGroups } from './groupSync';
import type { Group, GroupMember } from './groups';

export interface NewGroup
  extends Pick<Group, 'groupName' | 'isPublic' | 'allowInvites' | 'forbidden'> {
  /** Without the user. */
  members: string[];
}

/** Resolves to nothing when the group was made but the list could not be had. */
export async function createGroup(details: NewGroup): Promise<Group | undefined> {
  const before = new Set(useGroupStore.getState().groups.map(({ id }) => id));
  await connection().createGroup(details);
  if (!(await tryToRefresh())) return undefined;
  // The acknowledgement doesn't name it, and names repeat.
  const group = useGroupStore
    .getState()
    .groups.findLast(
      ({ id, groupName, owner }) =>
        !before.has(id) && groupName === details.groupName && owner === ownUserId(),
    );
  if (!group) return undefined;
  await showConversation(group.id).catch(error =>
    logWarn('[useGroup] create session failed:', error),
  );
  connection().syncSessions('0');
  return group;
}

/**
 * Resolves to whether the user is in the group now; otherwise they have applied for it. When the
 * list can't be had, it is taken that they are. An application makes no conversation.
 */
export async function joinGroup(
  groupId: string,
  message?: string,
  isDirect = true,
): Promise<boolean> {
  await connection().joinGroup(groupId, message);
  const isMember = (await tryToRefresh()) ? findGroup(groupId) !== undefined : isDirect;
  if (isMember && isDirect) {
    await showConversation(groupId, '已加入群聊').catch(error =>
      logWarn('[useGroup] ensure session after join failed:', error),
    );
    connection().syncSessions('0', true);
  }
  return isMember;
}

/** Resolves to the members afterwards, or to nobody when they can't be had. */
export async function inviteToGroup(groupId: string, userIds: string[]): Promise<GroupMember[]> {
  await connection().inviteToGroup(groupId, userIds);
  return loadGroupMembers(groupId).catch(() => []);
}

export async function modifyGroup({ id, ...patch }: Pick<Group, 'id'> & Partial<Group>) {
  await connection().modifyGroup({ id, ...patch });
  apply({ kind: 'modify', groupId: id, patch });
}

export async function removeGroupMember(groupId: string, userIds: string[]) {
  await connection().removeGroupMember(groupId, userIds);
  apply({ kind: 'remove', groupId, userIds });
}

export async function setAdmin(groupId: string, userId: string) {
  await connection().setAdmin(groupId, userId);
  apply({ kind: 'setAdmin', groupId, userId });
}

export async function removeAdmin(groupId: string, userId: string) {
  await connection().removeAdmin(groupId, userId);
  apply({ kind: 'removeAdmin', groupId, userId });
}

export async function changeOwner(groupId: string, newOwner: string) {
  await connection().changeOwner(groupId, newOwner);
  apply({ kind: 'changeOwner', groupId, newOwner });
}

export async function quitGroup(groupId: string) {
  await connection().quitGroup(groupId);
  apply({ kind: 'quit', groupId, userId: ownUserId() });
}

export async function dissolveGroup(groupId: string) {
  await connection().dissolveGroup(groupId);
  apply({ kind: 'dissolve', groupId });
}

export const muteUser = (groupId: string, userId: string, minutes: number) =>
  connection().muteUser(groupId, userId, minutes);
export const removeMute = (groupId: string, userId: string) =>
  connection().removeMuteUser(groupId, userId);
export const agreeJoin = (groupId: string, applicant: string) =>
  connection().agreeJoinGroup(groupId, applicant);
export const rejectJoin = (groupId: string, applicant: string) =>
  connection().rejectJoinGroup(groupId, applicant);

/** The user's own name in the group. */
export async function editRemarkName(groupId: string, remarkName: string) {
  await groupApi
    .editGroupRemarkName({ groupId, remarkName })
    .catch(logAndThrow('[useGroup] editRemarkName failed:'));
  useGroupStore.getState().updateMember(groupId, ownUserId(), { remarkName });
}

/** The group's row in the conversation list, made when there is none. A row keeps its last message. */
export async function showConversation(groupId: string, notice = ''): Promise<void> {
  const userId = ownUserId();
  if (!notice) await sessionDAO.showGroupSession(userId, groupId);
  if (await sessionDAO.getSessionByGroupId(userId, groupId)) return;
  const msgType = notice ? MsgTypeCode.action : MsgTypeCode.text;
  await sessionDAO.ensureSession({
    userId,
    groupId,
    content: notice,
    msgType,
    msgSeq: String(Date.now()),
  });
  syncEmitter.emit('sessionsChanged');
}

const apply = (event: GroupEvent) => useGroupStore.getState().applyGroupEvent(event);

/** What follows an acknowledged command must not make it look failed: it would be given again. */
const tryToRefresh = () =>
  refreshGroups().then(
    () => true,
    () => false,
  );

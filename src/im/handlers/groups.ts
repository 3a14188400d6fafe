import { coalesced } from '../../core/async/coalesced';
import { extractPureUserId } from '../../core/ids';
import { logWarn } from '../../core/log';
import { queryClient } from '../../core/query/queryClient';
import { asFields, asList, asText, type Fields } from '../../core/read';
import { showAlert } from '../../platform/dialogs/alert';
import type { TCPConnectionManager } from '../connection/connection';
import { TypeuEnum } from '../connection/protocol';
import type { ConnectionEvents } from '../connection/types';
import type { GroupEvent } from '../groups/groupChanges';
import { useGroupStore } from '../groups/groupStore';
import { loadGroupMembers, refreshGroups } from '../groups/groupSync';
import { type GroupMember, readGroupMember, readGroupPatch } from '../groups/groups';
import { applicationsKey } from '../groups/joinApplications';

const ABOUT_APPLICATIONS = [
  TypeuEnum.JOIN_GROUP,
  TypeuEnum.AGREE_JOIN_GROUP,
  TypeuEnum.REJECT_JOIN_GROUP,
];

/** Somebody can found any number of groups with this user, each of which is told. */
const refresh = coalesced(() =>
  refreshGroups().catch(error => logWarn('[TCP] Group list refresh failed:', error)),
);

/** Every change of a group, and what the server refuses: that comes as a sentence for the user. */
export function handleGroupPush(
  { typeu, data }: ConnectionEvents['groupEvent'][0],
  manager: Pick<TCPConnectionManager, 'syncSessions'>,
): void {
  const refusal = typeof data === 'string' ? data.trim() : '';
  if (refusal) {
    showAlert('提示', refusal);
    // Where the receipt of the command came first, it has had its effect here.
    void refresh();
    const { currentGroupId } = useGroupStore.getState();
    // A failure is logged, and whoever opens the group next asks again.
    if (currentGroupId) loadGroupMembers(currentGroupId).catch(() => {});
    manager.syncSessions('0', true);
    return;
  }
  const fields = asFields(data);
  if (ABOUT_APPLICATIONS.includes(typeu)) {
    void queryClient.invalidateQueries({ queryKey: applicationsKey(asText(fields.groupId) ?? '') });
    return;
  }
  const isInvited = typeu === TypeuEnum.INVITE_TO_GROUP && typeof fields.msgContent === 'string';
  const event = isInvited ? null : readGroupEvent(typeu, fields);
  if (event) useGroupStore.getState().applyGroupEvent(event);
  // Somebody came into a group, perhaps this user: the server knows its members and their number.
  if (typeu === TypeuEnum.CREATE_GROUP || typeu === TypeuEnum.INVITE_TO_GROUP) void refresh();
  if (isInvited) manager.syncSessions('0', true);
}

/** Null for pushes that change nothing here. */
export function readGroupEvent(typeu: TypeuEnum, data: Fields): GroupEvent | null {
  if (typeu === TypeuEnum.MODIFY_GROUP) {
    const { id: groupId, ...patch } = readGroupPatch(data.group ?? data);
    return groupId ? { kind: 'modify', groupId, patch } : null;
  }
  const groupId = asText(data.groupId);
  if (!groupId) return null;
  const userId = extractPureUserId(asText(data.to) ?? asText(data.userId));
  switch (typeu) {
    case TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER:
      return { kind: 'remove', groupId, userIds: userIdsIn(data.users) };
    case TypeuEnum.DISSOLVE_GROUP:
      return { kind: 'dissolve', groupId };
    case TypeuEnum.QUIT_GROUP: {
      const left = extractPureUserId(asText(data.userId) ?? asText(data.from));
      return left ? { kind: 'quit', groupId, userId: left } : null;
    }
    case TypeuEnum.SET_ADMIN:
      return userId ? { kind: 'setAdmin', groupId, userId } : null;
    case TypeuEnum.REMOVE_ADMIN:
      return userId ? { kind: 'removeAdmin', groupId, userId } : null;
    case TypeuEnum.CHANGE_OWNER:
      return userId ? { kind: 'changeOwner', groupId, newOwner: userId } : null;
    case TypeuEnum.INVITE_TO_GROUP:
      return { kind: 'invite', groupId, members: membersIn(data, groupId) };
    default:
      return null;
  }
}

const userIdsIn = (users: unknown) =>
  asList(users).flatMap(user => extractPureUserId(asText(user)) || []);

const membersIn = ({ members, users }: Fields, groupId: string): GroupMember[] =>
  Array.isArray(members)
    ? members.flatMap(member => readGroupMember(member) ?? [])
    : userIdsIn(users).map(userId => ({ userId, groupId, status: 1, administrator: 0 }));

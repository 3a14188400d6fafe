/** What a change of a group does to the groups in memory. */
import type { Group, GroupMember } from './groups';

export interface Groups {
  groups: readonly Group[];
  /** The members loaded so far, by group. */
  groupMembers: Readonly<Record<string, readonly GroupMember[]>>;
}

export type GroupEvent =
  | { kind: 'create'; group: Group }
  | { kind: 'modify'; groupId: string; patch: Partial<Group> }
  | { kind: 'changeOwner'; groupId: string; newOwner: string }
  | { kind: 'dissolve'; groupId: string }
  | { kind: 'quit'; groupId: string; userId: string }
  | { kind: 'remove'; groupId: string; userIds: readonly string[] }
  | { kind: 'invite'; groupId: string; members: readonly GroupMember[] }
  | { kind: 'setAdmin' | 'removeAdmin'; groupId: string; userId: string };

export type GroupChange = Exclude<GroupEvent, { kind: 'changeOwner' | 'quit' }>;

/** What the event means for this user: a group that they left is gone. */
export function changeOf(event: GroupEvent, ownId: string): GroupChange {
  switch (event.kind) {
    case 'changeOwner':
      return { kind: 'modify', groupId: event.groupId, patch: { owner: event.newOwner } };
    case 'quit':
      return changeOf({ kind: 'remove', groupId: event.groupId, userIds: [event.userId] }, ownId);
    case 'remove':
      return event.userIds.includes(ownId) ? { kind: 'dissolve', groupId: event.groupId } : event;
    default:
      return event;
  }
}

export function withChange(state: Groups, change: GroupChange): Groups {
  switch (change.kind) {
    case 'create':
      return withGroup(state, change.group);
    case 'modify':
      return withPatch(state, change.groupId, group => ({ ...group, ...change.patch }));
    case 'dissolve':
      return withoutGroup(state, change.groupId);
    case 'remove':
      return withDeparture(state, change.groupId, change.userIds);
    case 'invite':
      return change.members.reduce(
        (result, member) => withMember(result, change.groupId, member),
        state,
      );
    case 'setAdmin':
    case 'removeAdmin': {
      const administrator = change.kind === 'setAdmin' ? 1 : 0;
      return withMemberPatch(state, change.groupId, change.userId, { administrator });
    }
  }
}

/** Lays the fields over the group with this id, or adds the group. */
export const withGroup = (state: Groups, group: Group): Groups =>
  state.groups.some(({ id }) => id === group.id)
    ? withPatch(state, group.id, held => ({ ...held, ...group }))
    : { ...state, groups: [...state.groups, group] };

export function withoutGroup({ groups, groupMembers }: Groups, groupId: string): Groups {
  const { [groupId]: _, ...others } = groupMembers;
  return { groups: groups.filter(group => group.id !== groupId), groupMembers: others };
}

export const withoutMembers = (state: Groups, groupId: string, userIds: readonly string[]) =>
  withMembers(state, groupId, members =>
    members.filter(member => !userIds.includes(member.userId)),
  );

/** A command and its push both tell of it: those who have gone already aren't counted again. */
function withDeparture(state: Groups, groupId: string, userIds: readonly string[]): Groups {
  const leaving =
    state.groupMembers[groupId]?.filter(({ userId }) => userIds.includes(userId)) ?? userIds;
  return withPatch(withoutMembers(state, groupId, userIds), groupId, group => ({
    ...group,
    memberCount: Math.max(0, (group.memberCount ?? 0) - leaving.length),
  }));
}

/** A list that was never loaded stays so: a part of it would pass for the whole. */
function withMembers(
  state: Groups,
  groupId: string,
  change: (members: readonly GroupMember[]) => readonly GroupMember[],
): Groups {
  const members = state.groupMembers[groupId];
  if (!members) return state;
  return { ...state, groupMembers: { ...state.groupMembers, [groupId]: change(members) } };
}

export const withMemberPatch = (
  state: Groups,
  groupId: string,
  userId: string,
  patch: Partial<GroupMember>,
) =>
  withMembers(state, groupId, members =>
    members.map(member => (member.userId === userId ? { ...member, ...patch } : member)),
  );

export const withMember = (state: Groups, groupId: string, member: GroupMember) =>
  withMembers(state, groupId, members =>
    members.some(({ userId }) => userId === member.userId)
      ? members.map(held => (held.userId === member.userId ? { ...held, ...member } : held))
      : [...members, member],
  );

const withPatch = (state: Groups, groupId: string, change: (group: Group) => Group): Groups => ({
  ...state,
  groups: state.groups.map(group => (group.id === groupId ? change(group) : group)),
});

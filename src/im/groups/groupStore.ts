/** The user's groups with the members loaded so far. A copy of the list is kept on the device. */
import { replaceEqualDeep } from '@tanstack/react-query';
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { ownUserId } from '../../auth/ownUser';
import { registerSignOutStep } from '../../auth/signOut';
import { answers } from '../../core/async/answers';
import { oneAtATime } from '../../core/async/oneAtATime';
import { jsonStorage } from '../../core/device/keyValue';
import { logWarn } from '../../core/log';
import { asFields, asList } from '../../core/read';
import { groupDAO } from '../../storage';
import {
  changeOf,
  type GroupChange,
  type GroupEvent,
  type Groups,
  withChange,
  withGroup,
  withMember,
  withMemberPatch,
  withoutGroup,
  withoutMembers,
} from './groupChanges';
import {
  type Group,
  type GroupMember,
  groupFromRow,
  groupToRow,
  memberToRow,
  readGroup,
} from './groups';

export type { Group, GroupMember } from './groups';

/** What only this device knows of a group. */
interface GroupSettings {
  pinned: boolean;
  muted: boolean;
  deferred: boolean;
  /** The user's tag, until the server has it. */
  unsentTag?: string;
}

interface GroupState extends Groups {
  /** By group; a group without an entry has every setting off. */
  groupSettings: Readonly<Record<string, GroupSettings>>;
  /** The group whose pages are open: see `currentGroup` and `groupUserMap`. */
  currentGroupId: string | null;
  isLoading: boolean;
}

interface GroupStore extends GroupState {
  setGroups(groups: readonly Group[]): void;
  /** Lays the fields over the group with this id, or adds the group. */
  upsertGroup(group: Group): void;
  removeGroup(groupId: string): void;
  setGroupMembers(groupId: string, members: readonly GroupMember[]): void;
  /** Lays the fields over this user's, or adds the member, where the members are loaded. */
  upsertMember(groupId: string, member: GroupMember): void;
  updateMember(groupId: string, userId: string, patch: Partial<GroupMember>): void;
  removeMember(groupId: string, userId: string): void;
  /** In every group. */
  updateMemberProfile(userId: string, patch: Partial<GroupMember>): void;
  setGroupSetting<Name extends keyof GroupSettings>(
    groupId: string,
    name: Name,
    value: GroupSettings[Name],
  ): void;
  /** One of the user's groups. */
  setCurrentGroup(group: Pick<Group, 'id'> | null): void;
  setLoading(isLoading: boolean): void;
  /** Shows the groups of the database, unless there are some by then: those are newer. */
  hydrateFromDb(): Promise<void>;
  /** Shows a change at once, and writes it to the database. */
  applyGroupEvent(event: GroupEvent): void;
  clear(): void;
}

const INITIAL: GroupState = {
  groups: [],
  groupMembers: {},
  groupSettings: {},
  currentGroupId: null,
  isLoading: false,
};

/** For all that writes groups to the database: a change finds the row of a list that came before it. */
export const inTurn = oneAtATime();

/** The lists of groups and of members that are on their way. */
export const groupAnswers = answers();

export const useGroupStore = create<GroupStore>()(
  persist(
    (set, get) => ({
      ...INITIAL,

      // With each login the server says the same again: the list of chats is not drawn anew for it.
      setGroups: groups => set(held => ({ groups: replaceEqualDeep(held.groups, groups) })),
      upsertGroup: group => set(state => withGroup(state, group)),
      removeGroup: groupId => set(state => withoutGroup(state, groupId)),
      setGroupMembers: (groupId, members) =>
        set(({ groupMembers }) => ({ groupMembers: { ...groupMembers, [groupId]: members } })),
      upsertMember: (groupId, member) => set(state => withMember(state, groupId, member)),
      updateMember(groupId, userId, patch) {
        groupAnswers.outdate();
        set(state => withMemberPatch(state, groupId, userId, patch));
      },
      removeMember: (groupId, userId) => set(state => withoutMembers(state, groupId, [userId])),
      updateMemberProfile(userId, patch) {
        const held = get().groupMembers;
        const changed = Object.entries(held).map(([id, members]) => [
          id,
          members.map(member => (member.userId === userId ? { ...member, ...patch } : member)),
        ]);
        const groupMembers = replaceEqualDeep(held, Object.fromEntries(changed));
        if (groupMembers !== held) set({ groupMembers });
      },
      setGroupSetting: (groupId, name, value) =>
        set(({ groupSettings }) => {
          const settings = groupSettings[groupId] ?? {
            pinned: false,
            muted: false,
            deferred: false,
          };
          return { groupSettings: { ...groupSettings, [groupId]: { ...settings, [name]: value } } };
        }),
      setCurrentGroup: group => set({ currentGroupId: group?.id ?? null }),
      setLoading: isLoading => set({ isLoading }),

      async hydrateFromDb() {
        // After the changes that are still being written.
        const read = () => inTurn(groupDAO.getAllGroups);
        await groupAnswers.take(read, rows => {
          if (get().groups.length === 0) set({ groups: rows.map(groupFromRow) });
        });
      },

      applyGroupEvent(event) {
        groupAnswers.outdate();
        const change = changeOf(event, ownUserId());
        set(state => withChange(state, change));
        inTurn(() => persistChange(change)).catch(error =>
          logWarn(`[groupStore] ${change.kind} persist failed`, error),
        );
      },

      clear: () => set(INITIAL),
    }),
    {
      name: 'group-storage',
      version: 1,
      // Every version keeps these fields alike; what a copy lacks stays empty.
      migrate: stored => stored,
      merge: (stored, store) => ({ ...store, ...readStored(stored) }),
      storage: jsonStorage,
      partialize: ({ groups, groupSettings }) => ({ groups, groupSettings }),
    },
  ),
);

/** Older versions kept ids as the server had written them, short ones as numbers. */
function readStored(copy: unknown): Partial<GroupState> {
  const { groups, ...others } = asFields(copy);
  return { ...others, groups: asList(groups).flatMap(group => readGroup(group) ?? []) };
}

export const findGroup = (groupId: string) =>
  useGroupStore.getState().groups.find(({ id }) => id === groupId);

/** No copy is kept, so that it follows every change of the list. */
export const currentGroup = ({ groups, currentGroupId }: GroupState) =>
  groups.find(({ id }) => id === currentGroupId) ?? null;

/** The members of the current group, by user. Made anew with each call: no selector for a screen. */
export function groupUserMap(state: GroupState) {
  const group = currentGroup(state);
  const members = (group && state.groupMembers[group.id]) ?? [];
  return new Map(
    members.map(member => [member.userId, { ...member, isOwner: member.userId === group?.owner }]),
  );
}

registerSignOutStep('群组', () => useGroupStore.getState().clear());

async function persistChange(change: GroupChange): Promise<void> {
  switch (change.kind) {
    case 'create':
      return groupDAO.upsertGroupAndRefreshSession({
        ...groupToRow(change.group),
        id: change.group.id,
      });
    case 'modify':
      return persistPatch(change.groupId, change.patch);
    case 'dissolve':
      return groupDAO.deleteGroup(change.groupId);
    case 'remove': {
      const { groupId, userIds } = change;
      for (const userId of userIds) await groupDAO.deleteMember(groupId, userId);
      const { memberCount } = findGroup(groupId) ?? {};
      // The conversation keeps its name, which may be newer than the stored group's.
      return persistPatch(groupId, { memberCount }, groupDAO.upsertGroup);
    }
    case 'invite':
      return groupDAO.batchUpsertMembers(
        change.members.map(member => memberToRow(change.groupId, member)),
      );
    case 'setAdmin':
    case 'removeAdmin':
      return groupDAO.updateMemberAdmin(
        change.groupId,
        change.userId,
        change.kind === 'setAdmin' ? 1 : 0,
      );
  }
}

async function persistPatch(
  groupId: string,
  patch: Partial<Group>,
  store = groupDAO.upsertGroupAndRefreshSession,
): Promise<void> {
  const row = await groupDAO.getGroupById(groupId);
  if (row) await store({ ...row, ...groupToRow(patch), id: row.id });
}

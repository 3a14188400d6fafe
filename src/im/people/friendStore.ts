/** The user's friends. A copy is kept on the device, so that the contact list shows at once. */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { registerSignOutStep } from '../../auth/signOut';
import { jsonStorage } from '../../core/device/keyValue';
import type { FriendRow } from '../../storage';

export interface Friend {
  /** The key of the record, not of the person: a row's or the server's, which may coincide. */
  id: string;
  userId: string;
  name: string;
  nickname?: string;
  avatar?: string;
  phone?: string;
  signature?: string;
  /** What the user calls this friend. */
  remark?: string;
  status: 'normal' | 'blocked';
  /** 1 for a friend with a star. */
  starMark: number;
  /** Tells bots and assistants from people: see ./bots. */
  roleId?: number;
  createTime?: string;
}

interface FriendState {
  friends: Friend[];
  /** Requests that wait for the user's answer. */
  friendApplyCount: number;
  /** The list is behind the server's, or may be: after a start nobody knows. */
  needsRefresh: boolean;
}

interface FriendStore extends FriendState {
  setFriends(friends: Friend[]): void;
  /** Nothing changes when the person is in the list. */
  addFriend(friend: Friend): void;
  /** By the id of the record. */
  updateFriend(id: string, patch: Partial<Friend>): void;
  removeFriend(userId: string): void;
  setFriendApplyCount(count: number): void;
  setNeedsRefresh(needsRefresh: boolean): void;
  clear(): void;
}

const INITIAL: FriendState = {
  friends: [],
  friendApplyCount: 0,
  needsRefresh: true,
};

export const useFriendStore = create<FriendStore>()(
  persist(
    set => ({
      ...INITIAL,
      setFriends: friends => set({ friends }),
      addFriend: friend =>
        set(({ friends }) =>
          friends.some(({ userId }) => userId === friend.userId)
            ? {}
            : { friends: [...friends, friend] },
        ),
      updateFriend: (id, patch) =>
        set(({ friends }) => ({
          friends: friends.map(friend => (friend.id === id ? { ...friend, ...patch } : friend)),
        })),
      removeFriend: userId =>
        set(({ friends }) => ({ friends: friends.filter(friend => friend.userId !== userId) })),
      setFriendApplyCount: friendApplyCount => set({ friendApplyCount }),
      setNeedsRefresh: needsRefresh => set({ needsRefresh }),
      clear: () => set(INITIAL),
    }),
    {
      name: 'friend-storage',
      storage: jsonStorage,
      partialize: ({ friends, friendApplyCount }) => ({ friends, friendApplyCount }),
    },
  ),
);

registerSignOutStep('好友', () => useFriendStore.getState().clear());

export const friendFromRow = (row: FriendRow): Friend => ({
  id: String(row.id),
  userId: row.friend_id,
  name: row.name ?? '',
  nickname: row.nickname ?? '',
  avatar: row.avatar ?? '',
  phone: row.phone ?? '',
  signature: row.signature ?? '',
  remark: row.remark ?? '',
  status: row.status === 1 ? 'normal' : 'blocked',
  starMark: row.star_mark ?? 0,
  roleId: row.role_id ?? undefined,
  createTime: row.created_at ?? '',
});

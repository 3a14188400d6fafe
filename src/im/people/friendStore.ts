/** The user's friends. A copy is kept on the device, so that the contact list shows at once. */
import { replaceEqualDeep } from '@tanstack/react-query';
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { registerSignOutStep } from '../../auth/signOut';
import { answers } from '../../core/async/answers';
import { jsonStorage } from '../../core/device/keyValue';
import type { FriendRow } from '../../storage';
import { isApplicationBotUser, isBotUser } from './bots';
import type { FriendApply } from './friendApi';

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
  /** Who is a customer and no friend: only their own pages show them, no list or picker of friends. */
  customers: Friend[];
  friendApplies: FriendApply[];
  /** Requests that wait for the user's answer. */
  friendApplyCount: number;
  currentFriend: Friend | null;
  isLoading: boolean;
  /** The list is behind the server's, or may be: after a start nobody knows. */
  needsRefresh: boolean;
}

interface FriendStore extends FriendState {
  setFriends(friends: Friend[], customers?: Friend[]): void;
  /** Nothing changes when the person is in the list. */
  addFriend(friend: Friend): void;
  /** Also a customer. */
  updateFriend(userId: string, patch: Partial<Friend>): void;
  removeFriend(userId: string): void;
  setFriendApplies(friendApplies: FriendApply[]): void;
  /** A new request goes to the front and counts; one that is held changes nothing. */
  addFriendApply(apply: FriendApply): void;
  updateFriendApply(id: string, patch: Partial<FriendApply>): void;
  setFriendApplyCount(count: number): void;
  incrementFriendApplyCount(): void;
  decrementFriendApplyCount(): void;
  setCurrentFriend(friend: Friend | null): void;
  setLoading(isLoading: boolean): void;
  setNeedsRefresh(needsRefresh: boolean): void;
  clear(): void;
}

const INITIAL: FriendState = {
  friends: [],
  customers: [],
  friendApplies: [],
  friendApplyCount: 0,
  currentFriend: null,
  isLoading: false,
  needsRefresh: true,
};

/** The lists of friends that are on their way. */
export const friendAnswers = answers();

export const useFriendStore = create<FriendStore>()(
  persist(
    (set, get) => ({
      ...INITIAL,
      setFriends: (friends, customers = []) => takeNews({ friends, customers }),
      addFriend(friend) {
        friendAnswers.outdate();
        set(({ friends }) =>
          friends.some(({ userId }) => userId === friend.userId)
            ? {}
            : { friends: [...friends, friend] },
        );
      },
      updateFriend(userId, patch) {
        const { friends, customers } = get();
        const isNews = takeNews({
          friends: patched(friends, 'userId', userId, patch),
          customers: patched(customers, 'userId', userId, patch),
        });
        if (isNews) friendAnswers.outdate();
      },
      removeFriend(userId) {
        friendAnswers.outdate();
        const stays = (friend: Friend) => friend.userId !== userId;
        set(({ friends, customers }) => ({
          friends: friends.filter(stays),
          customers: customers.filter(stays),
        }));
      },
      setFriendApplies: friendApplies => set({ friendApplies }),
      addFriendApply: apply =>
        set(({ friendApplies, friendApplyCount }) =>
          friendApplies.some(({ id }) => id === apply.id)
            ? {}
            : { friendApplies: [apply, ...friendApplies], friendApplyCount: friendApplyCount + 1 },
        ),
      updateFriendApply: (id, patch) =>
        set(({ friendApplies }) => ({ friendApplies: patched(friendApplies, 'id', id, patch) })),
      setFriendApplyCount: friendApplyCount => takeNews({ friendApplyCount }),
      incrementFriendApplyCount: () =>
        set(({ friendApplyCount }) => ({ friendApplyCount: friendApplyCount + 1 })),
      decrementFriendApplyCount: () =>
        set(({ friendApplyCount }) => ({ friendApplyCount: Math.max(0, friendApplyCount - 1) })),
      setCurrentFriend: currentFriend => set({ currentFriend }),
      setLoading: isLoading => set({ isLoading }),
      setNeedsRefresh(needsRefresh) {
        // A list that is on its way may be older than what has just changed on the server.
        if (needsRefresh) friendAnswers.outdate();
        takeNews({ needsRefresh });
      },
      clear: () => set(INITIAL),
    }),
    {
      name: 'friend-storage',
      storage: jsonStorage,
      partialize: ({ friends, customers, friendApplies, friendApplyCount }) => ({
        friends,
        customers,
        friendApplies,
        friendApplyCount,
      }),
    },
  ),
);

/**
 * With each login the server says the same again: thousands of friends are not ordered and written
 * anew for it. False when all of it was known.
 */
function takeNews(said: Partial<FriendState>): boolean {
  const held = useFriendStore.getState();
  const state = replaceEqualDeep(held, { ...held, ...said });
  if (state !== held) useFriendStore.setState(state);
  return state !== held;
}

/** Also a customer. */
export const findFriend = (userId: string) => findContact(useFriendStore.getState(), userId);

/** A program. Those of a company's own applications may only be known by their role. */
export const isBot = (userId: string) =>
  isBotUser(userId) || isApplicationBotUser(userId, findFriend(userId)?.roleId);

/** A friend or a customer: somebody who can be written to. */
export const findContact = (
  { friends, customers }: Pick<FriendState, 'friends' | 'customers'>,
  userId: string,
): Friend | undefined => {
  const isMeant = (contact: Friend) => contact.userId === userId;
  return friends.find(isMeant) ?? customers.find(isMeant);
};

registerSignOutStep('好友', () => useFriendStore.getState().clear());

/** The same list when it has no such item. */
const patched = <Item>(items: Item[], key: keyof Item, value: string, patch: Partial<Item>) =>
  items.some(item => item[key] === value)
    ? items.map(item => (item[key] === value ? { ...item, ...patch } : item))
    : items;

export const friendFromRow = (row: FriendRow) =>
  ({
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
    // The copy on the device keeps no `undefined`: each friend would seem changed after a start.
    roleId: row.role_id ?? 0,
    createTime: row.created_at ?? '',
  }) satisfies Friend & Record<keyof Friend, unknown>;

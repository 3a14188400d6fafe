/** Somebody as lists and pickers show them, whatever they are to the user. */
import { useMemo } from 'react';
import { useAuthStore } from '../auth/authStore';
import { memoized } from '../core/memoized';
import { useGroupStore } from '../im/groups/groupStore';
import {
  isAiAssistantRole,
  isApplicationBotUser,
  isBotUser,
  UserRoleEnum,
} from '../im/people/bots';
import { type Friend, findFriend, useFriendStore } from '../im/people/friendStore';

export interface Person {
  userId: string;
  name: string;
  /** What they call themselves: a search also finds them by it. */
  nickname?: string;
  avatar?: string;
  /** The second line: a signature, a department. */
  detail?: string;
}

/** What the user calls this friend, else what they call themselves. */
export const nameOf = ({ remark, nickname, name }: Pick<Friend, 'remark' | 'nickname' | 'name'>) =>
  remark?.trim() || nickname?.trim() || name.trim();

export const personOfFriend = (friend: Friend): Person => ({
  userId: friend.userId,
  name: nameOf(friend) || friend.userId,
  nickname: friend.nickname,
  avatar: friend.avatar,
  detail: friend.signature,
});

export const peopleOfFriends = memoized((friends: readonly Friend[]) =>
  friends.map(personOfFriend),
);

/** The friends that the device knows. */
export function useFriendPeople(): Person[] {
  return peopleOfFriends(useFriendStore(state => state.friends));
}

/** The user as "我", then the friends who are people. */
export function useSelfAndFriends(ownId: string): Person[] {
  const friends = useFriendStore(state => state.friends);
  const avatar = useAuthStore(({ user }) => user?.avatar) ?? undefined;
  return useMemo(() => {
    const others = friends.filter(friend => friend.userId !== ownId && isHuman(friend));
    return [{ userId: ownId, name: '我', avatar }, ...others.map(personOfFriend)];
  }, [friends, ownId, avatar]);
}

/** The people of a group, who need not be friends. Nobody, when the conversation is no group. */
export function useMembersOf(conversationId = ''): Person[] {
  const members = useGroupStore(state => state.groupMembers[conversationId]) ?? [];
  return members
    .filter(({ userId, roleId }) => !isApplicationBotUser(userId, roleId))
    .map(({ userId, userNickname, userAvatar }) => ({
      userId,
      name: userNickname || userId,
      avatar: userAvatar,
    }));
}

/** They can be written to, but join no group or company and read no posts. */
export function usePersonaIds(): string[] {
  const friends = useFriendStore(state => state.friends);
  return useMemo(
    () => friends.filter(({ roleId }) => isPersonaRole(roleId)).map(({ userId }) => userId),
    [friends],
  );
}

const isHuman = ({ userId, roleId }: Pick<Friend, 'userId' | 'roleId'>) =>
  !isBotUser(userId) && !isApplicationBotUser(userId, roleId) && !isPersonaRole(roleId);

/** Whether this user can come to a meeting. */
export const isHumanId = (userId: string) =>
  isHuman({ userId, roleId: findFriend(userId)?.roleId });

const isPersonaRole = (roleId: Friend['roleId']) =>
  isAiAssistantRole(roleId) || roleId === UserRoleEnum.ROLE_PERSONA;

import type { Accounts } from '../context';
import { findPerson } from '../people/people';

/** A member as phones get them, in lists and in pushes. */
export function describeMember(accounts: Accounts, groupId: string, userId: string) {
  const person = findPerson(accounts, userId);
  return {
    groupId: BigInt(groupId),
    userId,
    status: 1,
    administrator: 0,
    userNickname: person?.nickname ?? '',
    userAvatar: person?.avatar ?? '',
    roleId: person?.roleId,
  };
}

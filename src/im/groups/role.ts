import type { Group, GroupMember } from './groups';

export type GroupRole = 'owner' | 'admin' | 'member';

/** An administrator counts as a member until the members are loaded. */
export function roleOf(
  userId: string,
  group: Pick<Group, 'owner'> | undefined,
  members: readonly GroupMember[],
): GroupRole {
  if (userId !== '' && group?.owner === userId) return 'owner';
  const isAdmin = members.some(member => member.userId === userId && member.administrator === 1);
  return isAdmin ? 'admin' : 'member';
}

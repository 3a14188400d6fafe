import { useQuery } from '@tanstack/react-query';
import { ownUserId } from '../auth/ownUser';
import { logAndThrow } from '../core/log';
import { type GroupMember, useGroupStore } from '../im/groups/groupStore';
import { openGroup } from '../im/groups/groupSync';
import { roleOf } from '../im/groups/role';
import { useAction } from '../ui';

const NOBODY: readonly GroupMember[] = [];
/** Milliseconds. Pushes keep the store up to date: the next screen of a group need not ask again. */
const FRESH = 10_000;

export const TRY_LATER = '网络异常，请稍后重试';

/** A group with its members and the user's role, as they change. `opening` is its load. */
export function useGroup(groupId: string) {
  const group = useGroupStore(({ groups }) => groups.find(({ id }) => id === groupId));
  const members = useGroupStore(({ groupMembers }) => groupMembers[groupId] ?? NOBODY);
  const opening = useQuery({
    queryKey: ['openGroup', groupId],
    queryFn: () => openGroup(groupId).then(() => null),
    staleTime: members === NOBODY ? 0 : FRESH,
  });
  return { group, members, role: roleOf(ownUserId(), group, members), opening };
}

/** A command that says under this title why it failed. */
export const useGroupCommand = <Args extends unknown[], Result>(
  command: (...args: Args) => Promise<Result>,
  failureTitle: string,
  outcomes?: {
    onDone?(result: Result, ...args: Args): void;
    itemOf?(...args: Args): unknown;
    hasNotice?: boolean;
    takesRow?: boolean;
  },
) =>
  useAction((...args: Args) => command(...args).catch(logAndThrow(`[useGroup] ${failureTitle}`)), {
    failureTitle,
    failure: TRY_LATER,
    ...outcomes,
  });

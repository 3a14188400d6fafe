import { useQuery } from '@tanstack/react-query';
import { loadGroupMembers } from '../im/groups/groupSync';
import { profileQuery } from '../im/people/friendApi';
import { type MessageHit, nameAmong } from './hits';

/** The hit, with the name that the device doesn't have as soon as that has come. */
export function useNamed(hit: MessageHit): MessageHit {
  const { unnamedSenderId, conversation } = hit;
  const { sessionId, isGroup, name } = conversation;
  // A chat without a name is one with somebody who was a friend, whoever of the two has written.
  const unnamedId = isGroup || name ? unnamedSenderId : sessionId;
  // The device knows a group's members only once its chat was open.
  const { data: members, isLoading } = useQuery({
    queryKey: ['search', 'members', sessionId],
    queryFn: () => loadGroupMembers(sessionId),
    enabled: isGroup && unnamedId !== undefined,
  });
  const memberName = unnamedId && nameAmong(members, unnamedId);
  // They have left the group, or the user has.
  const { data: profile } = useQuery({
    ...profileQuery(unnamedId ?? ''),
    enabled: unnamedId !== undefined && !isLoading && !memberName,
  });
  const found = memberName || profile?.nickname;
  if (!found) return hit;
  return {
    ...hit,
    senderName: unnamedSenderId ? found : hit.senderName,
    conversation: isGroup ? conversation : { ...conversation, name: found },
  };
}

import { useQuery } from '@tanstack/react-query';
import { loadGroupMembers } from '../im/groups/groupSync';
import { profileQuery } from '../im/people/friendApi';
import { type MessageHit, nameAmong } from './hits';

/** The device knows a group's members only once its chat was open. The hit doesn't wait for them. */
export function useSenderName({ senderName, unnamedSenderId, conversation }: MessageHit): string {
  const { data: members, isLoading } = useQuery({
    queryKey: ['search', 'members', conversation.sessionId],
    queryFn: () => loadGroupMembers(conversation.sessionId),
    enabled: unnamedSenderId !== undefined,
  });
  const name = unnamedSenderId && nameAmong(members, unnamedSenderId);
  // They have left the group, or the user has.
  const { data: profile } = useQuery({
    ...profileQuery(unnamedSenderId ?? ''),
    enabled: unnamedSenderId !== undefined && !isLoading && !name,
  });
  return name || profile?.nickname || senderName;
}

import { useQuery } from '@tanstack/react-query';
import { loadGroupMembers } from '../im/groups/groupSync';
import { type MessageHit, nameAmong } from './hits';

/** The device knows a group's members only once its chat was open. The hit doesn't wait for them. */
export function useSenderName({ senderName, unnamedSenderId, conversation }: MessageHit): string {
  const { data: members } = useQuery({
    queryKey: ['search', 'members', conversation.sessionId],
    queryFn: () => loadGroupMembers(conversation.sessionId),
    enabled: unnamedSenderId !== undefined,
  });
  return (unnamedSenderId && nameAmong(members, unnamedSenderId)) || senderName;
}

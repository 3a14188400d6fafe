import { navigateToScheduleEdit } from '../../core/navigation/navigation';
import type { Peer } from '../../im/messages/peer';
import type { DisplayMessage } from '../displayMessage';

/** Opens the editor for a schedule or meeting of this conversation, perhaps made from messages. */
export const openSchedule = (
  peer: Peer,
  messages: readonly DisplayMessage[],
  eventType: 'schedule' | 'meeting',
) =>
  navigateToScheduleEdit({
    eventType,
    sourceConversationId: peer.id,
    sourceConversationIsGroup: peer.isGroup,
    ...(messages.length > 0 && { sourceMessageIds: messages.map(({ id }) => id) }),
    initialParticipants: defaultScheduleParticipants(peer),
  });

export const defaultScheduleParticipants = ({ id, isGroup }: Peer): string[] =>
  isGroup ? [] : [id];

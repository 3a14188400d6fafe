import { useEffect, useMemo, useSyncExternalStore } from 'react';
import type { Peer } from '../../im/messages/peer';
import { conversationWith, type MessagesState, type OpenConversation } from './openConversation';

/**
 * The messages of a conversation, and what its screen does with them. `openAt` is the fingerprint of
 * a message to open at: the first messages then reach beyond it.
 */
export function useMessages({
  id,
  isGroup,
  openAt,
}: Peer & { openAt?: string }): MessagesState & { conversation: OpenConversation } {
  const conversation = useMemo(() => conversationWith({ id, isGroup }), [id, isGroup]);
  const state = useSyncExternalStore(conversation.subscribe, conversation.getState);
  useEffect(() => void conversation.load(openAt), [conversation, openAt]);
  return { ...state, conversation };
}

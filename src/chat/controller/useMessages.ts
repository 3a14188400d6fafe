import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { conversationWith, type MessageOperations, type MessagesState } from './openConversation';
import type { Peer } from './peer';

/**
 * The messages of a conversation, and what its screen does with them. `openAt` is the fingerprint of
 * a message to open at: the first messages then reach beyond it.
 */
export function useMessages({
  id,
  isGroup,
  openAt,
}: Peer & { openAt?: string }): MessagesState & MessageOperations {
  const conversation = useMemo(() => conversationWith({ id, isGroup }), [id, isGroup]);
  const state = useSyncExternalStore(conversation.subscribe, conversation.getState);
  useEffect(() => void conversation.load(openAt), [conversation, openAt]);
  const { loadMore, send, retry, recall, remove, update } = conversation;
  return { ...state, loadMore, send, retry, recall, remove, update };
}

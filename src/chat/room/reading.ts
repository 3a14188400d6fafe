/** Tells the user's other devices, the server and the conversation list how far the user has read. */

import { ownUserId } from '../../auth/ownUser';
import { coalesced } from '../../core/async/coalesced';
import { latest } from '../../core/async/latest';
import { syncEmitter } from '../../core/events';
import { logWarn } from '../../core/log';
import { useMessageStore } from '../../im/messages/messageStore';
import { messagesWith, type Peer, sessionWith } from '../../im/messages/peer';
import { appActivity } from '../../platform/system/activity';
import { messageDAO, sessionDAO } from '../../storage';

/** The server counts as unread whatever came after this position. */
type SendReadPosition = (
  position: ({ groupId: string } | { friendId: string }) & { readMsgSeq: string },
) => void;

/** The room below ends after the one in front has begun, and may be of the same conversation. */
const rooms = latest();

/** From now on until the returned function is called, the user sees every message that arrives. */
export function startReading(peer: Peer, sendPosition: SendReadPosition): () => void {
  const { setCurrentConversation, markAsRead } = useMessageStore.getState();
  setCurrentConversation(peer.id);
  markAsRead(peer.id);

  const isInFront = rooms.begin();
  const ownId = ownUserId();
  let lastSent: string | undefined;
  let isInRoom = true;
  const markReadNow = async () => {
    if (!ownId || ownUserId() !== ownId || appActivity.current() !== 'active') return;
    try {
      // Both asked for in one turn: a message that comes after it has not been seen.
      const [readMsgSeq] = await Promise.all([
        newestSequence(peer, ownId),
        // Also when nothing is new: a count that the server made earlier may have come late.
        sessionDAO.clearUnreadByConversation(sessionWith(peer, ownId)),
      ]);
      // What is sent comes back as a change of the conversation.
      if (readMsgSeq === lastSent) return;
      lastSent = readMsgSeq;
      sendPosition({
        ...(peer.isGroup ? { groupId: peer.id } : { friendId: peer.id }),
        readMsgSeq,
      });
    } catch (error) {
      logWarn('[ChatRoom] read sync failed:', error);
    }
  };
  const markRead = coalesced(async () => {
    if (isInRoom) await markReadNow();
  });

  void markRead();
  const stopListening = syncEmitter.on('messagesChanged', () => void markRead());
  const stopWatching = appActivity.subscribe(() => void markRead());
  return () => {
    stopListening();
    stopWatching();
    isInRoom = false;
    void markReadNow();
    if (isInFront()) setCurrentConversation(null);
  };
}

function newestSequence(peer: Peer, ownId: string): Promise<string> {
  const conversation = messagesWith(peer, ownId);
  return 'groupId' in conversation
    ? messageDAO.getMaxSeqByGroupId(conversation.groupId)
    : messageDAO.getMaxSeqByCombineId(conversation.combineId);
}

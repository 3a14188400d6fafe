import { ownUserId } from '../../auth/ownUser';
import { syncEmitter } from '../../core/events';
import { extractPureUserId } from '../../core/ids';
import { logWarn } from '../../core/log';
import { readStoredMessage } from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { formatSessionPreview } from '../../core/messages/preview';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { useMessageStore } from '../../im/messages/messageStore';
import { findSession, messagesWith, type Peer, sessionWith } from '../../im/messages/peer';
import { forgetUnstored } from '../../im/messages/unstored';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import { type MessageRow, messageDAO, sessionDAO } from '../../storage';
import type { DisplayMessage } from '../displayMessage';
import { messageApi } from './messageApi';

/** For this user. A message that has not gone out yet never will. */
export async function deleteMessages(
  peer: Peer,
  messages: readonly DisplayMessage[],
): Promise<void> {
  const own = messages.filter(({ isMe }) => isMe);
  const unsent = own.filter(({ status }) => status !== 'sent');
  for (const { id } of unsent) {
    forgetUnstored(id);
    // This ends its upload.
    useMessageStore.getState().clearUploadProgress(id);
  }
  // The rows first: the app may end the next moment, and a discarded message is marked as failed.
  await Promise.all([
    messageDAO.deleteLocally(messages.map(({ id }) => id)),
    ...unsent.map(({ id }) => getGlobalTCPManager().discardOutgoing(id)),
  ]);
  // What was uploaded is the cache's to clean up.
  for (const { content, extra } of unsent) if (extra?.uploading) void discardPickedCopy(content);
  for (const { id } of own) {
    messageApi
      .deleteMessage(id)
      .catch(error =>
        logWarn('[useMessages] deleteMessage API failed (local delete kept):', error),
      );
  }
  await refreshConversation(peer).catch(error =>
    logWarn('[useMessages] deleteMessage session update failed:', error),
  );
  syncEmitter.emit('sessionsChanged');
}

/** It shows the newest message that is left. Its place in the list is the same on every device. */
async function refreshConversation(peer: Peer): Promise<void> {
  const ownId = ownUserId();
  const session = await findSession(peer, ownId);
  if (!session) return;
  const [newest] = await messageDAO.getNewestMessages(messagesWith(peer, ownId), 1);
  await sessionDAO.updateLastMessageByConversation({
    ...sessionWith(peer, ownId),
    ...(newest
      ? lastMessageFrom(newest, ownId)
      : { content: '', msgType: MsgTypeCode.text, msgSeq: session.msg_seq ?? '0' }),
    time: Date.parse(session.updated_at ?? ''),
    isRead: true,
  });
}

function lastMessageFrom(row: MessageRow, ownId: string) {
  const { content, extra } = readStoredMessage(row);
  const msgType = row.is_recall ? MsgTypeCode.action : row.msg_type;
  const isMine = extractPureUserId(row.msg_from) === ownId;
  return {
    content: formatSessionPreview({ content, msgType, extra, isMine }),
    msgType,
    msgSeq: row.msg_seq ?? '0',
    extra: row.is_recall ? null : row.ext,
  };
}

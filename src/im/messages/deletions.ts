/**
 * Messages on their way out of the database, which can take a moment. The app may end meanwhile: a
 * note of them is kept beside the database, and the next start finishes the work before it sends
 * anything. Nobody should find again what they have deleted, or see it go out.
 */
import { ownUserId } from '../../auth/ownUser';
import { StorageUtils } from '../../core/device/keyValue';
import { syncEmitter } from '../../core/events';
import { extractPureUserId } from '../../core/ids';
import { logWarn } from '../../core/log';
import { readStoredMessage } from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { formatSessionPreview } from '../../core/messages/preview';
import { type MessageRow, messageDAO, sessionDAO, syncDAO } from '../../storage';
import { findSession, messagesWith, type Peer, sessionWith } from './peer';

interface Deletion {
  userId: string;
  peer: Peer;
  messageIds: readonly string[];
}

const KEY = 'unfinished-deletions';
let reading: Promise<Set<Deletion>> | undefined;

const readUnfinished = () => {
  reading ??= StorageUtils.getObject<Deletion[]>(KEY).then(left => new Set(left));
  return reading;
};

const save = (unfinished: Iterable<Deletion>) => void StorageUtils.setObject(KEY, [...unfinished]);

/** For the signed-in user. After a rejection they are still there. */
export async function deleteFromConversation(
  peer: Peer,
  messageIds: readonly string[],
): Promise<void> {
  const unfinished = await readUnfinished();
  const deletion = { userId: ownUserId(), peer, messageIds };
  unfinished.add(deletion);
  save(unfinished);
  try {
    await carryOut(deletion);
  } finally {
    unfinished.delete(deletion);
    save(unfinished);
  }
}

/** What this user deleted in the last moment of an earlier start. Never rejects. */
export async function finishDeletions(userId: string): Promise<void> {
  const unfinished = await readUnfinished();
  for (const deletion of [...unfinished].filter(left => left.userId === userId)) {
    try {
      // The marks in the database are those of its user.
      await syncDAO.ensureCursorOwner(userId);
      await carryOut(deletion);
      unfinished.delete(deletion);
      save(unfinished);
    } catch (error) {
      logWarn('[deletions] A deletion of the last start was not finished:', error);
    }
    syncEmitter.emit('messagesChanged');
  }
}

/**
 * A list of the server may come before it is known here by which sequence it names what was deleted.
 * To be called when messages have been synchronised.
 */
export async function hideDeletedPreviews(): Promise<void> {
  const sessions = await sessionDAO.getSessionsShowingDeleted(ownUserId());
  for (const { friend_id, group_id } of sessions) {
    await refreshConversation({ id: group_id ?? friend_id ?? '', isGroup: group_id !== null });
  }
  if (sessions.length > 0) syncEmitter.emit('sessionsChanged');
}

async function carryOut({ peer, messageIds }: Deletion): Promise<void> {
  await messageDAO.deleteLocally(messageIds);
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
    time: Date.parse(session.updated_at ?? '') || 0,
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

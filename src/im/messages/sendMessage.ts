/** Sends a message into any conversation of the signed-in user. An open one shows it by itself. */

import { ownUserId } from '../../auth/ownUser';
import { syncEmitter } from '../../core/events';
import { generateCombineId } from '../../core/ids';
import { logError, logWarn } from '../../core/log';
import { mapTypeToMsgType } from '../../core/messages/kinds';
import { beijingTime } from '../../core/time/beijingTime';
import { uuid } from '../../platform/system/crypto';
import { MessageLocalStatus, type MessageRow, messageDAO, sessionDAO } from '../../storage';
import { getGlobalTCPManager } from '../connection/coordinator';
import { MessageRejectedError } from '../connection/errors';
import { refreshProfileOf } from '../handlers/people';
import { useMessageStore } from './messageStore';
import type { OutgoingMessage } from './outgoingMessage';
import { type Peer, sessionWith } from './peer';
import {
  failUnstored,
  forgetUnstored,
  noteUnstored,
  readUnstored,
  type Unstored,
} from './unstored';

interface Sending {
  /** As it is being stored. */
  row: MessageRow;
  /** Rejects when the server refuses the message or does not answer. */
  accepted: Promise<void>;
}

export function sendMessage(peer: Peer, message: OutgoingMessage): Sending {
  const { type, content, extra } = message;
  const row = rowOf(peer, message);
  const { finger_print: fingerprint, msg_from: ownId } = row;

  const note = { userId: ownId, peer, message: { ...message, fingerprint } };
  noteUnstored(note);
  // The outbox comes first: a crash leaves no message behind that nothing will send.
  const accepted = getGlobalTCPManager()
    .sendMessage({
      id: fingerprint,
      fp: fingerprint,
      type,
      content,
      extra,
      senderId: ownId,
      receiverId: peer.id,
      conversationId: peer.id,
      isGroup: peer.isGroup,
      timestamp: Number(row.msg_seq),
      status: 'sending',
    })
    .catch(async error => {
      failUnstored(note);
      await recordFailure(fingerprint);
      if (error instanceof MessageRejectedError && !peer.isGroup) nameInList(peer.id);
      throw error;
    });
  void store(row, peer, ownId);
  return { row, accepted };
}

/** Whoever is no friend, or none any more, would stand there by their id. */
const nameInList = (userId: string) =>
  void refreshProfileOf(userId).catch(error => logWarn('[sending] No name to be had:', error));

/**
 * Sends what was written just before the app ended, too late for the database. Files that were still
 * being uploaded are left to the caller.
 */
export async function sendUnstored(resumeUploads: (left: Unstored[]) => unknown): Promise<void> {
  const userId = ownUserId();
  if (!userId) return;
  const left = await readUnstored(userId);
  const uploads = left.filter(({ message }) => message.extra?.uploading);
  // The next note takes the place of all that are not under way.
  for (const upload of uploads) noteUnstored(upload);
  for (const unstored of left) {
    const { peer, message, hasFailed } = unstored;
    if (message.extra?.uploading) continue;
    const settled = hasFailed ? showFailed(unstored) : sendMessage(peer, message).accepted;
    settled.catch(error => logWarn('[sending] A message of the last start was not sent:', error));
  }
  if (uploads.length > 0) await resumeUploads(uploads);
}

/** With nothing under way for it, a message in the database shows as failed. */
async function showFailed(unstored: Unstored): Promise<void> {
  noteUnstored(unstored);
  await holdPlace(unstored.peer, unstored.message);
  forgetUnstored(unstored.message.fingerprint);
}

/** Shows messages that can't go out yet. Sending one under the same fingerprint takes its place. */
export async function holdPlace(peer: Peer, ...messages: OutgoingMessage[]): Promise<void> {
  await messageDAO.batchInsert(messages.map(message => rowOf(peer, message)));
  syncEmitter.emit('messagesChanged');
}

function rowOf(peer: Peer, message: OutgoingMessage): MessageRow {
  const ownId = ownUserId();
  if (!ownId) throw new Error('not signed in');
  const { type, content, extra, fingerprint = uuid() } = message;
  const time = nextSendTime();
  return {
    id: '',
    finger_print: fingerprint,
    msg_from: ownId,
    msg_to: peer.id,
    group_id: peer.isGroup ? peer.id : null,
    combine_id: peer.isGroup ? null : generateCombineId(ownId, peer.id),
    msg_type: mapTypeToMsgType(type),
    msg_content: content,
    ext: extra ? JSON.stringify(extra) : null,
    msg_seq: String(time),
    seq_local: 1,
    send_time: beijingTime(time),
    local_status: MessageLocalStatus.PENDING,
    is_recall: 0,
    cmd_id: null,
    server_id: null,
    readers: null,
  };
}

let lastSendTime = 0;

/**
 * Stands in for the sequence until the server gives one, so no two messages share it. Nor may a
 * slow clock put a message above those that it answers.
 */
function nextSendTime(): number {
  const { conversations } = useMessageStore.getState();
  const latest = Math.max(...conversations.map(({ updatedAt }) => updatedAt));
  lastSendTime = Math.max(Date.now(), lastSendTime + 1, latest);
  return lastSendTime;
}

async function store(row: MessageRow, peer: Peer, ownId: string): Promise<void> {
  try {
    await Promise.all([
      // Takes the place of an earlier attempt.
      messageDAO.batchInsert([row]),
      sessionDAO.ensureSession({
        ...sessionWith(peer, ownId),
        content: row.msg_content ?? '',
        msgType: row.msg_type,
        msgSeq: row.msg_seq ?? '',
        extra: row.ext,
        time: Number(row.msg_seq),
      }),
    ]);
    forgetUnstored(row.finger_print);
  } catch (error) {
    logError('[useMessages] sendMessage insert failed:', error);
  }
  syncEmitter.emit('sessionsChanged');
  syncEmitter.emit('messagesChanged');
}

/** Of a success the connection takes care, also after a restart. */
export async function recordFailure(fingerprint: string): Promise<void> {
  try {
    await messageDAO.updateLocalStatus(fingerprint, MessageLocalStatus.FAILED);
  } catch (error) {
    logWarn('[sending] Failed to store that a message failed:', error);
  }
  syncEmitter.emit('messagesChanged');
}

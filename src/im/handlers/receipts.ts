/** What became of the user's own messages, into the store and the database. */
import { syncEmitter } from '../../core/events';
import { MessageLocalStatus, messageDAO } from '../../storage';
import { useMessageStore } from '../messages/messageStore';

const accepted = new Map<string, number>();

/** When the server took it, by this device's clock: the message itself is dated by the server's. */
export const acceptedAt = (fingerprint: string) => accepted.get(fingerprint);

function noteAcceptance(fingerprint: string): void {
  if (!accepted.has(fingerprint)) accepted.set(fingerprint, Date.now());
}

/** The server has accepted a message of this user and given it its sequence. */
export async function applyMessageAck(fingerprint: string, msgSeq: string): Promise<void> {
  noteAcceptance(fingerprint);
  useMessageStore.getState().updateMessageStatus(fingerprint, 'sent');
  await messageDAO.updateMessageSeq(fingerprint, msgSeq);
  syncEmitter.emit('messagesChanged');
}

/** Also for a message of an earlier start, for which nobody waits any more. */
export async function applyMessageFailure(fingerprint: string): Promise<void> {
  useMessageStore.getState().updateMessageStatus(fingerprint, 'failed');
  await messageDAO.updateLocalStatus(fingerprint, MessageLocalStatus.FAILED);
  syncEmitter.emit('messagesChanged');
}

/**
 * A receipt without a sequence. For a message to a group there comes no other: true when it was for
 * one that is complete with it.
 */
export async function applyReceipt(fingerprint: string): Promise<boolean> {
  const isCompleted = await messageDAO.completeGroupMessage(fingerprint);
  if (isCompleted) {
    noteAcceptance(fingerprint);
    syncEmitter.emit('messagesChanged');
  }
  return isCompleted;
}

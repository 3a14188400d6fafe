/** Messages that come in while the app runs. */

import { database } from '../database/sqliteService';
import { backfillPresentation } from '../sessions/presentation';
import { type LastMessage, storeLastMessage } from '../sessions/sessionDAO';
import { insertMessages, type NewMessage } from './storeMessages';

export interface ReceivedMessage {
  row: NewMessage;
  /** What the conversation shows of it. */
  conversation: LastMessage;
  /** Epoch milliseconds. */
  time: number;
  /** It needs no attention: the user wrote it, or is looking at it. */
  isRead: boolean;
}

/**
 * Stores messages together with their conversations, so that none is counted as unread twice.
 * Resolves to the fingerprints that were new.
 */
export const storeReceivedMessages = (
  messages: readonly ReceivedMessage[],
): Promise<ReadonlySet<string>> =>
  database().transaction(async tx => {
    const byFingerprint = new Map(messages.map(message => [message.row.finger_print, message]));
    const rows = [...byFingerprint.values()].map(message => message.row);
    const stored = new Set(await insertMessages(tx, rows));
    const conversations = new Map<string, ReceivedMessage & { unread: number }>();
    for (const [fingerprint, message] of byFingerprint) {
      if (!stored.has(fingerprint)) continue;
      const { friendId, groupId } = message.conversation;
      const key = friendId ? `friend ${friendId}` : `group ${groupId}`;
      const unread = (conversations.get(key)?.unread ?? 0) + (message.isRead ? 0 : 1);
      conversations.set(key, { ...message, unread });
    }
    const latest = [...conversations.values()];
    for (const { conversation, time, unread } of latest) {
      await storeLastMessage(tx, conversation, { time, unread });
    }
    await backfillPresentation(
      tx,
      latest.map(({ conversation: { userId, friendId, groupId } }) => ({
        user_id: userId,
        friend_id: friendId ?? null,
        group_id: groupId,
      })),
    );
    return stored;
  });

/** Reminders of single messages. They outlast a sign-out and belong to the user whose id they carry. */
import type { SqlValue } from '../../platform/storage/database.types';
import { columnsOf, type ReminderRow, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';

/** What is to be recalled, and when. */
export interface ReminderRequest {
  messageId: string;
  /** The peer's user id, or the group id. */
  conversationId: string;
  conversationName: string;
  conversationAvatar?: string;
  senderName?: string;
  isGroup: boolean;
  /** The message in one line. */
  content: string;
  /** Epoch milliseconds, as all times here. */
  remindAt: number;
}

interface NewReminder extends ReminderRequest {
  userId: string;
  /** Goes with every attempt, so that the server reminds once. */
  reminderKey: string;
  createdAt: number;
}

export interface MessageReminder extends NewReminder {
  id: number;
  status: 'PENDING' | 'SENDING' | 'SENT';
  sendingAt: number | null;
  sentAt: number | null;
  retryCount: number;
  lastError: string | null;
}

/** An attempt that has lasted so many milliseconds ended with its process. */
export const STALE_ATTEMPT = 60_000;

export const reminderDAO = {
  /** The new row's id; null when the user has this reminder for this moment already. */
  async insert(reminder: NewReminder): Promise<number | null> {
    const row = await database().transaction(tx =>
      tx.first<{ id: number }>(
        `INSERT INTO reminders (user_id, reminder_key, message_id, conversation_id,
           conversation_name, conversation_avatar, sender_name, is_group, content, remind_at,
           created_at)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
         ON CONFLICT (user_id, message_id, remind_at) DO NOTHING RETURNING id`,
        [
          reminder.userId,
          reminder.reminderKey,
          reminder.messageId,
          reminder.conversationId,
          reminder.conversationName,
          reminder.conversationAvatar || null,
          reminder.senderName || null,
          reminder.isGroup ? 1 : 0,
          reminder.content,
          reminder.remindAt,
          reminder.createdAt,
        ],
      ),
    );
    return row?.id ?? null;
  },

  getByConversationId: (userId: string, conversationId: string) =>
    read('user_id = ? AND conversation_id = ? ORDER BY remind_at DESC', userId, conversationId),

  /** Also those that are being sent: such an attempt may have been cut off. */
  getAllPending: (userId: string) =>
    read("user_id = ? AND status IN ('PENDING', 'SENDING') ORDER BY remind_at", userId),

  getDueReminders: (userId: string, now: number, staleLimit = STALE_ATTEMPT) =>
    read(
      `user_id = ? AND remind_at <= ?
         AND (status = 'PENDING' OR (status = 'SENDING' AND sending_at <= ?)) ORDER BY remind_at`,
      userId,
      now,
      now - staleLimit,
    ),

  /** False when it has been cancelled meanwhile. */
  async markSending(id: number, at = Date.now()): Promise<boolean> {
    const { changes } = await database().run(
      "UPDATE reminders SET status = 'SENDING', sending_at = ?, last_error = NULL WHERE id = ?",
      [at, id],
    );
    return changes > 0;
  },

  markSent: (id: number, at = Date.now()) =>
    execute(
      "UPDATE reminders SET status = 'SENT', sent_at = ?, sending_at = NULL WHERE id = ?",
      at,
      id,
    ),

  markPending: (id: number, failure: string) =>
    execute(
      `UPDATE reminders SET status = 'PENDING', sending_at = NULL, retry_count = retry_count + 1,
         last_error = ? WHERE id = ?`,
      failure,
      id,
    ),

  /** Only while it waits. */
  delete: (id: number) => execute("DELETE FROM reminders WHERE id = ? AND status = 'PENDING'", id),
};

async function read(condition: string, ...args: SqlValue[]): Promise<MessageReminder[]> {
  const rows = await database().all<ReminderRow>(
    `SELECT ${columnsOf(TABLES.REMINDER)} FROM reminders WHERE ${condition}`,
    args,
  );
  return rows.map(row => ({
    id: row.id,
    userId: row.user_id,
    reminderKey: row.reminder_key,
    messageId: row.message_id,
    conversationId: row.conversation_id,
    conversationName: row.conversation_name,
    conversationAvatar: row.conversation_avatar || undefined,
    senderName: row.sender_name || undefined,
    isGroup: row.is_group === 1,
    content: row.content,
    remindAt: row.remind_at,
    createdAt: row.created_at,
    status: row.status === 'PENDING' || row.status === 'SENT' ? row.status : 'SENDING',
    sendingAt: row.sending_at,
    sentAt: row.sent_at,
    retryCount: row.retry_count,
    lastError: row.last_error,
  }));
}

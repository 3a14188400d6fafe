/** The messages on this device, and the marks of those that were deleted on it. */
import { decimalOrder, generateCombineId } from '../../core/ids';
import { readStoredMessage } from '../../core/messages/content';
import { among } from '../database/bulk';
import { columnsOf, type MessageRow, OWNER, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';
import {
  allOf,
  type Condition,
  condition,
  inChat,
  inGroup,
  isBefore,
  isForOwner,
  MessageLocalStatus,
  OLDEST_FIRST,
  POSITION,
  readMessages,
} from './messageRows';
import { messageSearch } from './messageSearch';
import { insertMessages, type NewMessage, replaceMessages } from './storeMessages';

export const messageDAO = {
  ...messageSearch,
  generateCombineId,

  /** Resolves to 0 when the message is known already or was deleted on this device, else to 1. */
  insert: async (message: NewMessage): Promise<number> =>
    (await insertMessages(database(), [message])).length,

  /** A page of the server. */
  batchInsert: async (messages: readonly NewMessage[]): Promise<void> =>
    replaceMessages(database(), messages),

  updateLocalStatus: (fingerprint: string, status: MessageLocalStatus) =>
    execute(
      'UPDATE im_message_send SET local_status = ? WHERE finger_print = ?',
      status,
      fingerprint,
    ),

  /** False when it is none, or was complete already. */
  async completeGroupMessage(fingerprint: string): Promise<boolean> {
    const { changes } = await database().run(
      `UPDATE im_message_send SET local_status = ?1
       WHERE finger_print = ?2 AND group_id IS NOT NULL AND local_status <> ?1`,
      [MessageLocalStatus.COMPLETED, fingerprint],
    );
    return changes > 0;
  },

  /**
   * Messages that were never sent and that nothing will send any more become failed, among those
   * given. Resolves to their fingerprints.
   */
  async failAbandoned(fingerprints: readonly string[]): Promise<string[]> {
    const rows = await database().all<Pick<MessageRow, 'finger_print'>>(
      `UPDATE im_message_send SET local_status = ?
       WHERE ${among('finger_print')} AND local_status NOT IN (?, ?)
         AND finger_print NOT IN (SELECT finger_print FROM message_outbox)
       RETURNING finger_print`,
      [
        MessageLocalStatus.FAILED,
        JSON.stringify(fingerprints),
        MessageLocalStatus.COMPLETED,
        MessageLocalStatus.FAILED,
      ],
    );
    return rows.map(row => row.finger_print);
  },

  /** The server has the message and gave it this sequence: it is complete. */
  updateMessageSeq: (fingerprint: string, sequence: string) =>
    execute(
      `UPDATE im_message_send SET msg_seq = ?, seq_local = 0, local_status = ?
       WHERE finger_print = ?`,
      sequence,
      MessageLocalStatus.COMPLETED,
      fingerprint,
    ),

  /**
   * Lays fields over those of the stored extra. A new content comes with them: a card that is read
   * between the two would go by its former version, and the server ignores what is done on that.
   */
  async updateExt(fingerprint: string, fields: object, content?: string): Promise<void> {
    await database().transaction(async tx => {
      const row = await tx.first<Pick<MessageRow, 'msg_content' | 'ext'>>(
        'SELECT msg_content, ext FROM im_message_send WHERE finger_print = ?',
        [fingerprint],
      );
      // In whatever form it is stored: from now on only the new one is read.
      const ext = { ...readStoredMessage(row ?? {}).extra, ...fields };
      await tx.run(
        `UPDATE im_message_send SET ext = ?, msg_content = COALESCE(?, msg_content)
         WHERE finger_print = ?`,
        [JSON.stringify(ext), content ?? null, fingerprint],
      );
    });
  },

  markRecalled: (fingerprint: string) =>
    execute('UPDATE im_message_send SET is_recall = 1 WHERE finger_print = ?', fingerprint),

  /** Forgets the message; the server may bring it back. */
  deleteMessage: (fingerprint: string) =>
    execute('DELETE FROM im_message_send WHERE finger_print = ?', fingerprint),

  /**
   * Deletes messages for the signed-in user, for good: whatever brings them back is ignored, and what
   * has not gone out never will.
   */
  async deleteLocally(fingerprints: readonly string[]): Promise<void> {
    if (fingerprints.length === 0) return;
    const json = JSON.stringify(fingerprints);
    await database().transaction(async tx => {
      await tx.run(
        `INSERT INTO deleted_message (finger_print, deleted_at, user_id, msg_seq)
         SELECT value, ?, ${OWNER}, IIF(seq_local, NULL, NULLIF(msg_seq, '0'))
         FROM json_each(?) LEFT JOIN im_message_send ON finger_print = value WHERE true
         ON CONFLICT DO UPDATE SET user_id = NULL WHERE user_id <> excluded.user_id`,
        [Date.now(), json],
      );
      for (const table of ['im_message_send', 'message_outbox']) {
        await tx.run(`DELETE FROM ${table} WHERE ${among('finger_print')}`, [json]);
      }
    });
  },

  deleteByIds: (ids: readonly string[]) =>
    execute(`DELETE FROM im_message_send WHERE ${among('id')}`, JSON.stringify(ids)),

  deleteMessagesByCombineId: (combineId: string) =>
    execute('DELETE FROM im_message_send WHERE combine_id = ?', combineId),

  deleteMessagesByGroupId: (groupId: string) =>
    execute('DELETE FROM im_message_send WHERE group_id = ?', groupId),

  deleteAllMessages: () => execute('DELETE FROM im_message_send'),

  /** Newest first, as all reads of a conversation. */
  getMessagesByCombineId: (combineId: string, page = 1, pageSize = 20) =>
    readMessages(inChat(combineId), { page, pageSize }),

  getMessagesByGroupId: (groupId: string, page = 1, pageSize = 20) =>
    readMessages(inGroup(groupId), { page, pageSize }),

  /** The newest n of a conversation, or of those before a message, or from a send time on. */
  getNewestMessages: (
    conversation: { combineId: string } | { groupId: string },
    n: number,
    { before, since }: { before?: MessageRow; since?: string } = {},
  ): Promise<MessageRow[]> => {
    const conditions = [
      'groupId' in conversation ? inGroup(conversation.groupId) : inChat(conversation.combineId),
    ];
    if (before) conditions.push(isBefore(before));
    if (since) conditions.push(condition('send_time >= ?', since));
    return readMessages(allOf(...conditions), { pageSize: n });
  },

  getMessageByFingerprint: async (fingerprint: string): Promise<MessageRow | null> =>
    (await messageDAO.getMessagesByFingerprints([fingerprint]))[0] ?? null,

  /** In the order of the list, without those that are not stored. */
  getMessagesByFingerprints: async (fingerprints: readonly string[]): Promise<MessageRow[]> =>
    fingerprints.length === 0
      ? []
      : database().all(
          `SELECT ${columnsOf(TABLES.MESSAGE)}
           FROM json_each(?) AS wanted JOIN im_message_send ON finger_print = wanted.value
           WHERE ${isForOwner.where} ORDER BY wanted.key`,
          [JSON.stringify(fingerprints), ...isForOwner.args],
        ),

  async getRecalledFingerprints(fingerprints: readonly string[]): Promise<Set<string>> {
    const rows = await database().all<Pick<MessageRow, 'finger_print'>>(
      `SELECT finger_print FROM im_message_send WHERE ${among('finger_print')} AND is_recall = 1`,
      [JSON.stringify(fingerprints)],
    );
    return new Set(rows.map(row => row.finger_print));
  },

  /** The message with the n - 1 after it and the n before it; the newest n when it is not stored. */
  getMessagesAroundFingerprint: (combineId: string, fingerprint: string, n = 20) =>
    readWindow(inChat(combineId), fingerprint, n),

  getMessagesAroundFingerprintByGroupId: (groupId: string, fingerprint: string, n = 20) =>
    readWindow(inGroup(groupId), fingerprint, n),

  /** The server's newest and oldest sequence in a conversation; "0" without one. */
  getMaxSeqByCombineId: (combineId: string) => readSequence(inChat(combineId), 'DESC'),
  getMaxSeqByGroupId: (groupId: string) => readSequence(inGroup(groupId), 'DESC'),
  getMinSeqByCombineId: (combineId: string) => readSequence(inChat(combineId), 'ASC'),
  getMinSeqByGroupId: (groupId: string) => readSequence(inGroup(groupId), 'ASC'),
};

async function readWindow(
  conversation: Condition,
  fingerprint: string,
  pageSize: number,
): Promise<MessageRow[]> {
  const anchor = `(SELECT ${POSITION} FROM im_message_send WHERE finger_print = ?)`;
  const part = (side: '>=' | '<') =>
    allOf(conversation, condition(`(${POSITION}) ${side} ${anchor}`, fingerprint));
  const [newer, older] = await Promise.all([
    readMessages(part('>='), { pageSize, order: OLDEST_FIRST }),
    readMessages(part('<'), { pageSize }),
  ]);
  if (newer.length === 0) return readMessages(conversation, { pageSize });
  return [...newer.reverse(), ...older];
}

async function readSequence(conversation: Condition, order: 'ASC' | 'DESC'): Promise<string> {
  const { where, args } = allOf(conversation, condition('seq_local = 0'), isForOwner);
  const row = await database().first<Pick<MessageRow, 'msg_seq'>>(
    `SELECT msg_seq FROM im_message_send WHERE ${where}
     ORDER BY ${decimalOrder('msg_seq', order)} LIMIT 1`,
    args,
  );
  return row?.msg_seq || '0';
}

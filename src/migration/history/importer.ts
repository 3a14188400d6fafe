/** Stores the conversations and messages that the target receives. Nothing is ever stored twice. */
import { extractPureUserId } from '../../core/ids';
import { logError } from '../../core/log';
import { isOnlyOnDevice, readStoredMessage } from '../../core/messages/content';
import { asFields, asList, asNumber, asText, type Fields } from '../../core/read';
import { MessageLocalStatus, type NewMessage } from '../../storage';
import { database, execute } from '../../storage/database/sqliteService';
import { expectGaps } from '../../storage/messages/historyGapDAO';
import { insertMessages } from '../../storage/messages/messageDAO';
import type { MigrationSessionMeta } from '../wire/packets';
import { conversationOf } from './collector';

/** Resolves to the conversation's id here. One that is known stays as it is, hidden or not. */
export async function importSession(
  meta: MigrationSessionMeta,
  accountId: string,
): Promise<string> {
  const { friendId, groupId, type, lastMessage, updatedAt, name, avatar } = meta;
  if (!friendId && !groupId) return '0';
  return database().transaction(async tx => {
    // What comes need not reach up to what is stored, and may break off anywhere.
    await expectGaps(tx, conversationOf(meta, accountId));
    const key = [accountId, type, groupId ?? friendId];
    const known = await tx.first<{ id: string }>(
      `SELECT CAST(id AS TEXT) AS id FROM session
       WHERE user_id = ? AND type = ? AND ${groupId ? 'group_id' : 'friend_id'} = ?`,
      key,
    );
    if (known) return known.id;
    const [created] = await tx.all<{ id: string }>(
      `INSERT INTO session
         (user_id, type, ${groupId ? 'group_id' : 'friend_id'}, content, updated_at, nickname, avatar)
       VALUES (?, ?, ?, ?, ?, ?, ?) RETURNING CAST(id AS TEXT) AS id`,
      [...key, lastMessage, updatedAt ?? new Date().toISOString(), name, avatar],
    );
    return created?.id ?? '0';
  });
}

/** The source's preview counts only where it is the later one. */
export const updateSessionLastMessage = (id: string, meta: MigrationSessionMeta) =>
  execute(
    `UPDATE session SET content = ?1, msg_type = 0, extra = NULL, updated_at = ?2
     WHERE id = ?3 AND ?2 > COALESCE(updated_at, '')`,
    meta.lastMessage,
    meta.updatedAt,
    id,
  );

export interface BatchResult {
  newCount: number;
  /** Stored already, or deleted on this phone. */
  skipCount: number;
  failedCount: number;
  /** As the source knows them. */
  failedIds?: string[];
}

/** Rejects, and stores nothing, when a row belongs to another conversation. */
export async function importMessages(
  batch: unknown,
  { accountId, session }: { accountId: string; session: MigrationSessionMeta },
): Promise<BatchResult> {
  const rows = asList(batch).map(asFields);
  if (!rows.every(belongsTo(session, accountId))) throw new Error('MIGRATION_ACCOUNT_MISMATCH');

  const read = rows.map(row => readMessage(row, accountId));
  // Oldest first: where time and sequence are alike, the order of storing decides.
  const messages = read.filter(message => message !== null).reverse();
  const stored = await insertMessages(database(), messages).catch(error => {
    logError('[Migration] A batch was not stored:', error);
    return null;
  });
  const failedIds = rows.filter((_, at) => !stored || !read[at]).map(row => asText(row.id) ?? '');
  const newCount = stored?.length ?? 0;
  return {
    newCount,
    skipCount: rows.length - newCount - failedIds.length,
    failedCount: failedIds.length,
    ...(failedIds.length > 0 && { failedIds }),
  };
}

function belongsTo(session: MigrationSessionMeta, accountId: string): (row: Fields) => boolean {
  const { groupId, combineId } = conversationOf(session, accountId);
  if (groupId) return row => asText(row.group_id) === groupId;
  return row => {
    const [from, to] = [userOf(row.msg_from), userOf(row.msg_to)];
    const isOwn = from === accountId || to === accountId || (!to && from === session.friendId);
    return !!session.friendId && row.combine_id === combineId && !row.group_id && isOwn;
  };
}

function readMessage(row: Fields, accountId: string): NewMessage | null {
  const fingerprint = asText(row.finger_print);
  if (!fingerprint || typeof row.msg_from !== 'string') return null;
  const sequence = asText(row.msg_seq) ?? '0';
  // The outbox stays behind: nobody would ever send it.
  const isUnsent =
    userOf(row.msg_from) === accountId && row.local_status !== MessageLocalStatus.COMPLETED;
  // A source that does not say so: a time has 13 digits, a sequence of the server more.
  const isSequenceLocal = row.seq_local ?? (isUnsent || (!row.server_id && sequence.length === 13));
  const message: NewMessage = {
    finger_print: fingerprint,
    msg_from: row.msg_from,
    msg_to: asText(row.msg_to) ?? '',
    group_id: asText(row.group_id),
    combine_id: asText(row.combine_id),
    cmd_id: asText(row.cmd_id),
    msg_seq: sequence,
    seq_local: isSequenceLocal ? 1 : 0,
    msg_type: asNumber(row.msg_type) ?? 0,
    msg_content: asText(row.msg_content),
    ext: asText(row.ext),
    send_time: asText(row.send_time),
    is_recall: row.is_recall === 1 ? 1 : 0,
    local_status: isUnsent ? MessageLocalStatus.FAILED : MessageLocalStatus.COMPLETED,
  };
  // Its file was never uploaded. Sending it again would upload whatever lies at that path here.
  return isUnsent && isOnlyOnDevice(readStoredMessage(message)) ? null : message;
}

const userOf = (id: unknown) => extractPureUserId(asText(id));

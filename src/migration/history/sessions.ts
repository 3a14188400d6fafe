/** The conversations that the target receives. */
import { database, execute } from '../../storage/database/sqliteService';
import { expectGaps } from '../../storage/messages/historyGapDAO';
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

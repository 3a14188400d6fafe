/**
 * The conversation list on disk. Names and pictures are worked out when a conversation is read,
 * from its friend or group as they are then.
 */
import { syncEmitter } from '../../core/events';
import { formatSessionPreview } from '../../core/messages/preview';
import type { Queries, SqlValue } from '../../platform/storage/database.types';
import { columnsOf, type SessionRow, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';
import { wasDeleted } from '../messages/messageRows';
import {
  backfillPresentation,
  filled,
  firstFilled,
  refreshGroupSessionPresentation,
  refreshSingleSessionPresentation,
} from './presentation';
import { type ServerSession, storeServerSessions } from './serverSessions';

/** A conversation of the signed-in user: with a friend, else of a group. */
export interface ConversationKey {
  userId: string;
  friendId?: string | null;
  groupId?: string | null;
}

export interface LastMessage extends ConversationKey {
  content: string;
  /** A `MsgTypeCode`. */
  msgType: number;
  msgSeq: string;
  /** The JSON text of the message's extra. */
  extra?: string | null;
}

export const sessionDAO = {
  /** The visible conversations, pinned ones first, then the latest. */
  getSessionsByUserId: (userId: string) =>
    readSessions(
      `session.user_id = ? AND session.status = 1
       ORDER BY session.is_top DESC, session.updated_at DESC`,
      userId,
    ),

  /** Those that are not shown. Their next message brings them back. */
  getHiddenMuted: (userId: string) =>
    readSessions('session.user_id = ? AND session.status = 0 AND session.mute = 1', userId),

  /** Muted conversations count as well. */
  async getTotalUnreadCount(userId: string): Promise<number> {
    const row = await database().first<{ total: number }>(
      `SELECT COALESCE(SUM(${UNREAD}), 0) AS total FROM session WHERE user_id = ? AND status = 1`,
      [userId],
    );
    return row?.total ?? 0;
  },

  getSessionById: (id: string) => readSession('session.id = ?', id),

  getSessionByFriendId: (userId: string, friendId: string) =>
    readSession(`${VISIBLE} AND session.type = 0 AND session.friend_id = ?`, userId, friendId),

  getSessionByGroupId: (userId: string, groupId: string) =>
    readSession(`${VISIBLE} AND session.type = 1 AND session.group_id = ?`, userId, groupId),

  /** Also one that is hidden, as that of a group that was left: it still has its name. */
  getShownOrHidden: ({ userId, friendId = null, groupId = null }: ConversationKey) =>
    readSession(
      'session.user_id = ? AND (session.friend_id = ? OR session.group_id = ?)',
      userId,
      friendId,
      groupId,
    ),

  /** Visible conversations that still show a message which this user has deleted here. */
  getSessionsShowingDeleted: (userId: string) =>
    readSessions(
      `${VISIBLE} AND session.content <> '' AND ${wasDeleted('msg_seq', 'session.msg_seq')}`,
      userId,
    ),

  /**
   * A message came, was recalled or was deleted. `content` is the finished preview, `time` that of
   * the message in epoch milliseconds. A hidden conversation shows again.
   */
  updateLastMessageByConversation: async (
    message: LastMessage & { isRead?: boolean; time?: number },
  ): Promise<void> =>
    database().transaction(async tx => {
      const { userId, friendId, groupId, isRead = false, time = Date.now() } = message;
      await storeLastMessage(tx, message, { unread: isRead ? 0 : 1, time });
      await backfillPresentation(tx, [
        { user_id: userId, friend_id: friendId ?? null, group_id: groupId },
      ]);
    }),

  /** The user sent a message, or came into a group: the conversation shows, with that message. */
  ensureSession: async (message: LastMessage & { time?: number }): Promise<void> =>
    database().transaction(async tx => {
      const { userId, friendId, groupId, time = Date.now() } = message;
      const content = formatSessionPreview({ ...message, isMine: true });
      await storeLastMessage(tx, { ...message, content }, { unread: 0, time });
      if (friendId) await refreshSingleSessionPresentation(tx, userId, friendId);
      else if (groupId) await refreshGroupSessionPresentation(tx, groupId);
    }),

  batchInsertOrUpdate: async (sessions: readonly ServerSession[]): Promise<void> =>
    database().transaction(tx => storeServerSessions(tx, sessions)),

  insertOrUpdate: (session: ServerSession): Promise<void> =>
    sessionDAO.batchInsertOrUpdate([session]),

  incrementUnreadCount: (id: string) =>
    announced('UPDATE session SET unread_num = unread_num + 1 WHERE id = ?', id),

  updateUnreadCount: (id: string, count: number) =>
    announced('UPDATE session SET unread_num = ?, marked_unread = 0 WHERE id = ?', count, id),

  /** Until the conversation is opened. */
  markUnread: (id: string) => announced('UPDATE session SET marked_unread = 1 WHERE id = ?', id),

  async clearUnreadByConversation({ userId, friendId, groupId }: ConversationKey): Promise<void> {
    // An open chat asks for it with every message: mostly there is nothing to write.
    const clear = `UPDATE session SET unread_num = 0, marked_unread = 0
      WHERE ${UNREAD} <> 0 AND user_id = ?`;
    if (friendId) await announced(`${clear} AND friend_id = ?`, userId, friendId);
    else if (groupId) await announced(`${clear} AND group_id = ?`, userId, groupId);
  },

  /** Hides the conversation; the next message shows it again. */
  deleteSession: (id: string) => announced('UPDATE session SET status = 0 WHERE id = ?', id),

  /** A hidden conversation shows again as it was. */
  showGroupSession: (userId: string, groupId: string) =>
    announced(
      'UPDATE session SET status = 1 WHERE user_id = ? AND group_id = ? AND status = 0',
      userId,
      groupId,
    ),

  // The writes below are announced by their callers.

  updateLastMessage: (
    id: string,
    {
      content,
      msgType,
      msgSeq,
      time = Date.now(),
    }: Pick<LastMessage, 'content' | 'msgType' | 'msgSeq'> & { time?: number },
  ) =>
    execute(
      'UPDATE session SET content = ?, msg_type = ?, msg_seq = ?, updated_at = ? WHERE id = ?',
      formatSessionPreview({ content, msgType }),
      msgType,
      msgSeq,
      new Date(time).toISOString(),
      id,
    ),

  updateRemark: (userId: string, friendId: string, remark: string | null) =>
    execute(
      `UPDATE session SET remark = ?
       WHERE user_id = ? AND friend_id = ? AND type = 0 AND status = 1`,
      remark,
      userId,
      friendId,
    ),

  updateTop: (id: string, top: 0 | 1) =>
    execute('UPDATE session SET is_top = ? WHERE id = ?', top, id),

  updateMute: (id: string, mute: 0 | 1) =>
    execute('UPDATE session SET mute = ? WHERE id = ?', mute, id),

  updateSessionRemark: (id: string, remark: string | null) =>
    execute('UPDATE session SET remark = ? WHERE id = ?', remark, id),

  updateSessionIdentity: (id: string, nickname = '', avatar = '') =>
    execute('UPDATE session SET nickname = ?, avatar = ? WHERE id = ?', nickname, avatar, id),

  updateSessionNicknameByGroup: (userId: string, groupId: string, nickname: string) =>
    execute(
      'UPDATE session SET nickname = ? WHERE user_id = ? AND group_id = ? AND type = 1',
      nickname,
      userId,
      groupId,
    ),

  updateDraft: (id: string, draft: string | null) =>
    execute('UPDATE session SET draft = ? WHERE id = ?', draft, id),

  hardDeleteSession: (id: string) => execute('DELETE FROM session WHERE id = ?', id),

  deleteAllSessionsByUserId: (userId: string) =>
    execute('DELETE FROM session WHERE user_id = ?', userId),
};

/** Runs a statement, and says so if it has changed anything. */
async function announced(sql: string, ...args: SqlValue[]): Promise<void> {
  const { changes } = await database().run(sql, args);
  if (changes > 0) syncEmitter.emit('sessionsChanged');
}

/** The server's count knows nothing of a mark that the user has set. */
const UNREAD = 'MAX(session.unread_num, session.marked_unread)';

/** A friend's remark counts even when it is empty: the user has removed it. */
const SESSIONS = `SELECT ${columnsOf(TABLES.SESSION, {
  unread_num: UNREAD,
  remark: filled('IIF(friend.id IS NULL, session.remark, friend.remark)'),
  nickname: firstFilled(
    'session.nickname',
    'im_group.group_name',
    'friend.nickname',
    'friend.name',
    'session.group_id',
    'session.friend_id',
    'CAST(session.id AS TEXT)',
  ),
  avatar: firstFilled('session.avatar', 'im_group.avatar', 'friend.avatar', "''"),
})}
  FROM session
  LEFT JOIN friend ON friend.user_id = session.user_id AND friend.friend_id = session.friend_id
    AND friend.deleted = 0
  LEFT JOIN im_group ON im_group.id = session.group_id AND im_group.deleted = 0`;

const VISIBLE = 'session.user_id = ? AND session.status = 1';

const readSessions = async (where: string, ...args: SqlValue[]): Promise<SessionRow[]> =>
  database().all(`${SESSIONS} WHERE ${where}`, args);

const readSession = async (where: string, ...args: SqlValue[]): Promise<SessionRow | null> =>
  database().first(`${SESSIONS} WHERE ${where}`, args);

/** Makes the conversation when there is none, and shows a hidden one. */
export async function storeLastMessage(
  queries: Queries,
  message: LastMessage,
  { unread, time }: { unread: number; time: number },
): Promise<void> {
  const { userId, friendId, groupId, content, msgType, msgSeq, extra } = message;
  await queries.run(
    `INSERT INTO session
       (user_id, friend_id, group_id, type, content, msg_type, msg_seq, extra, updated_at, unread_num)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET
       content = excluded.content, msg_type = excluded.msg_type, msg_seq = excluded.msg_seq,
       extra = excluded.extra, updated_at = excluded.updated_at,
       unread_num = session.unread_num + excluded.unread_num, status = 1`,
    [
      userId,
      friendId || null,
      friendId ? null : groupId,
      friendId ? 0 : 1,
      content,
      msgType,
      msgSeq,
      extra || null,
      new Date(time).toISOString(),
      unread,
    ],
  );
}

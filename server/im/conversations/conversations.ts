/** Each user's own row of a conversation: last message, unread count, pin, mute, visibility. */

import type { SQLOutputValue } from 'node:sqlite';
import { generateCombineId } from '../../../src/core/ids';
import { MsgTypeCode } from '../../../src/core/messages/kinds';
import { formatSessionPreview } from '../../../src/core/messages/preview';
import { asText, type Fields } from '../../../src/core/read';
import { cutTo } from '../../../src/ui/text/portions';
import type { Context, Place } from '../../context';
import { shared } from '../../feature';
import { friendshipsOf } from '../../friends/friendships';
import { groupsOf } from '../../groups/groups';
import { wasPresent } from '../../groups/schema';
import { findPerson } from '../../people/people';
import { collection } from '../../records/collection';
import { Refusal } from '../../replies';
import { LAST } from '../chat/messages';

export type Conversations = ReturnType<typeof createConversations>;

const remarksOf = shared(({ database }) =>
  collection<{ id: string; remark: string }>(database, 'im_conversation_remark'),
);

export function createConversations(context: Context) {
  const { database, nextId, now } = context;
  // Its tables are read below.
  groupsOf(context);
  // Made in the middle of a change, its table would be gone when that fails.
  remarksOf(context);
  // Whoever comes into a group has nothing to read of what was said before.
  const upsert = database.prepare(
    `INSERT INTO im_conversation
       (id, user_id, conversation, friend_id, group_id, last_seq, updated_at, unread, change_seq,
        read_seq)
     VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, ?6 - 1)
     ON CONFLICT (user_id, conversation) DO UPDATE SET last_seq = excluded.last_seq,
       updated_at = excluded.updated_at, unread = unread + excluded.unread, visible = 1,
       change_seq = excluded.change_seq`,
  );
  const logChange = database.prepare('INSERT INTO im_change VALUES (?, ?, ?, ?)');
  const find = database.prepare(
    `SELECT CAST(id AS TEXT) AS id, mute FROM im_conversation
     WHERE user_id = ? AND conversation = ?`,
  );
  const idOf = (userId: string, place: Place) => {
    const row = find.get(userId, keyOf(userId, place));
    return row && String(row.id);
  };
  // A position beyond the newest message is none: what comes later would count as read.
  const read = database.prepare(
    `UPDATE im_conversation
     SET read_seq = max(read_seq, min(CAST(? AS INTEGER), coalesce(last_seq, 0))) WHERE id = ?`,
  );
  const countUnread = database.prepare(
    `UPDATE im_conversation SET unread = (
       SELECT count(*) FROM im_message m WHERE m.conversation = im_conversation.conversation
       AND m.seq > im_conversation.read_seq AND m.seq <= im_conversation.last_seq
       AND m.sender <> im_conversation.user_id AND ${wasPresent('im_conversation.user_id')})
     WHERE id = ?`,
  );
  const preference = (column: 'top' | 'mute') =>
    database.prepare(
      `UPDATE im_conversation SET ${column} = ?, pref_version = pref_version + 1 WHERE id = ?`,
    );
  const [setTop, setMute] = [preference('top'), preference('mute')];
  const hide = database.prepare('UPDATE im_conversation SET visible = 0 WHERE id = ?');
  // Never forward: `last_seq` is also where the reading ends for somebody who left a group.
  const newestShown = database.prepare(
    `UPDATE im_conversation SET change_seq = ?, last_seq = (
       SELECT max(m.seq) FROM im_message m WHERE m.conversation = im_conversation.conversation
       AND m.seq <= im_conversation.last_seq AND ${wasPresent('im_conversation.user_id')}
       AND NOT EXISTS (SELECT 1 FROM im_deleted_message d
                       WHERE d.user_id = im_conversation.user_id AND d.seq = m.seq))
     WHERE user_id = ? AND conversation = ?`,
  );
  const previewChanged = database.prepare(
    `UPDATE im_conversation SET change_seq = ?
     WHERE user_id = ? AND conversation = ? AND last_seq = ?`,
  );
  const one = database.prepare(`${SELECT} WHERE c.id = ?`);
  const page = database.prepare(
    `${SELECT} WHERE c.user_id = ? AND c.visible = 1 AND coalesce(c.last_seq, 0) > CAST(? AS INTEGER)
     ORDER BY c.top DESC, c.updated_at DESC, c.id LIMIT ? OFFSET ?`,
  );
  const count = database.prepare(
    `SELECT count(*) AS count FROM im_conversation
     WHERE user_id = ? AND visible = 1 AND coalesce(last_seq, 0) > CAST(? AS INTEGER)`,
  );

  const log = (userId: string, event: string, entity: string) =>
    void logChange.run(userId, nextId(), event, entity);

  const record = (row: Record<string, SQLOutputValue>) => toRecord(row, context);

  return {
    log,

    /** A message arrived: shown again if hidden. */
    receive(userId: string, place: Place, seq: string, { isRead }: { isRead: boolean }): void {
      const [friendId, groupId] =
        'groupId' in place ? [null, place.groupId] : [place.friendId, null];
      logChange.run(userId, seq, 'MESSAGE_UPSERT', seq);
      upsert.run(
        ...[nextId(), userId, keyOf(userId, place), friendId, groupId, seq, now()],
        ...[isRead ? 0 : 1, nextId()],
      );
    },

    read(userId: string, place: Place, readSeq: string): void {
      const id = idOf(userId, place);
      if (!id) return;
      read.run(readSeq, id);
      countUnread.run(id);
      log(userId, 'SESSION_READ', id);
    },

    prefer(userId: string, place: Place, { top, mute }: { top?: number; mute?: number }): void {
      const id = idOf(userId, place);
      if (!id) return;
      if (top !== undefined) setTop.run(top ? 1 : 0, id);
      if (mute !== undefined) setMute.run(mute ? 1 : 0, id);
      log(userId, 'SESSION_PREF', id);
    },

    /** The user's own label of a group; a friend's is that of the friendship. */
    setRemark(userId: string, place: Place, remark: string): void {
      const id = idOf(userId, place);
      if (!id) return;
      remarksOf(context).put({ id, remark });
      log(userId, 'SESSION_PREF', id);
    },

    /** What is put away counts as read: the next message comes back alone. */
    hide(userId: string, place: Place): void {
      const id = idOf(userId, place);
      if (!id) return;
      read.run(LAST, id);
      countUnread.run(id);
      hide.run(id);
      log(userId, 'SESSION_DELETE', id);
    },

    /** The last message was deleted by this user: the one before takes its place. */
    dropMessage: (userId: string, conversation: string) =>
      void newestShown.run(nextId(), userId, conversation),

    /** A message was taken back: matters where it is the last one. */
    recallMessage: (userId: string, conversation: string, seq: string) =>
      void previewChanged.run(nextId(), userId, conversation, seq),

    isMuted: (userId: string, place: Place) => find.get(userId, keyOf(userId, place))?.mute === 1,

    /** What this user calls the friend or the group, if they have a name of their own for them. */
    remarkOf: (userId: string, place: Place) =>
      'friendId' in place
        ? friendshipsOf(context).remarkOf(userId, place.friendId)
        : remarksOf(context).get(idOf(userId, place) ?? '')?.remark,

    record: (id: string) => {
      const row = one.get(id);
      return row && record(row);
    },

    page({ userId, afterSeq, pageNo, pageSize }: ConversationPageRequest) {
      return {
        records: page.all(userId, afterSeq, pageSize, (pageNo - 1) * pageSize).map(record),
        total: Number(count.get(userId, afterSeq)?.count),
      };
    },
  };
}

interface ConversationPageRequest {
  userId: string;
  afterSeq: string;
  pageNo: number;
  pageSize: number;
}

/** Far more than a line shows. A page of conversations must not grow with their last messages. */
const LONGEST_PREVIEW = 500;
/** Characters that it is made of: some are only marks, which it leaves out. */
const READ_FOR_PREVIEW = 4 * LONGEST_PREVIEW;
/** Bytes. An extra is read whole or not at all. */
const LARGEST_EXTRA = 64 * 1024;

const SELECT = `
  SELECT CAST(c.id AS TEXT) AS id, c.user_id, c.friend_id, c.group_id, c.updated_at, c.unread,
    CAST(c.read_seq AS TEXT) AS read_seq, c.top, c.mute, c.pref_version, c.visible,
    CAST(c.last_seq AS TEXT) AS last_seq, m.sender, m.kind, m.recalled,
    iif(m.kind = ${MsgTypeCode.card}, m.content, substr(m.content, 1, ${READ_FOR_PREVIEW})) AS content,
    iif(octet_length(m.ext) <= ${LARGEST_EXTRA}, m.ext, NULL) AS ext
  FROM im_conversation c
  LEFT JOIN im_message m ON m.seq = c.last_seq`;

export type ConversationRecord = ReturnType<typeof toRecord>;

function toRecord(row: Record<string, SQLOutputValue>, context: Context) {
  const friendId = row.friend_id === null ? undefined : String(row.friend_id);
  const groupId = row.group_id === null ? undefined : BigInt(String(row.group_id));
  const recalled = row.recalled === 1;
  return {
    id: BigInt(String(row.id)),
    userId: String(row.user_id),
    friendId,
    groupId,
    type: groupId === undefined ? 0 : 1,
    content: recalled ? '撤回了一条消息' : previewOf(row),
    msgType: recalled ? MsgTypeCode.action : Number(row.kind ?? MsgTypeCode.text),
    msgSeq: BigInt(String(row.last_seq ?? 0)),
    updatedAt: Number(row.updated_at),
    unreadNum: Number(row.unread),
    readMsgSeq: BigInt(String(row.read_seq)),
    top: Number(row.top),
    mute: Number(row.mute),
    prefVersion: Number(row.pref_version),
    status: Number(row.visible),
    ...looksOf(row, context),
  };
}

function looksOf(row: Record<string, SQLOutputValue>, context: Context) {
  if (row.friend_id === null) {
    const { name, avatar } = groupsOf(context).looksTo(String(row.group_id), String(row.user_id));
    return { nickname: name, avatar, remark: remarksOf(context).get(String(row.id))?.remark };
  }
  const friendId = String(row.friend_id);
  const { nickname = '', avatar = '' } = findPerson(context.accounts, friendId) ?? {};
  return {
    nickname,
    avatar,
    remark: friendshipsOf(context).remarkOf(String(row.user_id), friendId),
  };
}

const previewOf = (row: Record<string, SQLOutputValue>) =>
  shortPreview({
    content: String(row.content ?? ''),
    msgType: Number(row.kind ?? MsgTypeCode.text),
    extra: row.ext === null ? null : String(row.ext),
    isMine: row.sender === row.user_id,
  });

export const shortPreview: typeof formatSessionPreview = ({ content, ...message }) =>
  cutTo(
    formatSessionPreview({
      ...message,
      content: message.msgType === MsgTypeCode.card ? content : content.slice(0, READ_FOR_PREVIEW),
    }),
    LONGEST_PREVIEW,
  );

/** The key under which both sides of a conversation find its messages. */
export const keyOf = (userId: string, place: Place) =>
  'groupId' in place ? place.groupId : generateCombineId(userId, place.friendId);

/** Where a command is aimed at: `groupId`, else `friendId`. */
export function readPlace(fields: Fields): Place {
  const [groupId, friendId] = [asText(fields.groupId), asText(fields.friendId)];
  if (groupId) return { groupId };
  if (friendId) return { friendId };
  throw new Refusal('400', '缺少会话');
}

/** A sequence that a phone sends; what is none counts as the beginning. */
export const readSequence = (value: unknown): string =>
  /^\d{1,18}$|^[1-8]\d{18}$/.test(asText(value) ?? '') ? String(value) : '0';

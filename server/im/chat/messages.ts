/** The messages of all conversations, and what they look like to phones. */
import type { DatabaseSync } from 'node:sqlite';
import { wasPresent } from '../../groups/schema';

export interface NewMessage {
  seq: string;
  conversation: string;
  fingerprint: string;
  sender: string;
  /** A user, or the group. */
  receiver: string;
  groupId: string | null;
  kind: number;
  content: string;
  /** The extra as JSON text. */
  ext: string | null;
  sentAt: number;
}

export type StoredMessage = Omit<NewMessage, 'kind' | 'content' | 'ext'>;

export interface PageRequest {
  userId: string;
  conversation: string;
  direction: 'LATEST' | 'BEFORE' | 'AFTER';
  cursor: string;
  limit: number;
}

export function createMessages(database: DatabaseSync) {
  const insert = database.prepare(
    `INSERT INTO im_message
       (seq, conversation, fingerprint, sender, receiver, group_id, kind, content, ext, sent_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
  );
  const byFingerprint = database.prepare(
    `SELECT CAST(seq AS TEXT) AS seq, conversation, sender, receiver, group_id, sent_at
     FROM im_message WHERE fingerprint = ?`,
  );
  const live = database.prepare(
    `SELECT json_set(${MESSAGE}, '$.msgFrom', ?) AS json FROM im_message m WHERE seq = ?`,
  );
  // The content goes too: nobody may read again what was taken back.
  const recall = database.prepare(
    `UPDATE im_message SET recalled = 1, content = '', ext = NULL WHERE seq = ?`,
  );
  const replace = database.prepare(
    'UPDATE im_message SET content = ?, ext = ? WHERE seq = ? AND NOT recalled',
  );
  const remove = database.prepare('INSERT OR IGNORE INTO im_deleted_message VALUES (?, ?)');
  const shown = database.prepare(
    `SELECT ${MESSAGE} AS json FROM im_message m WHERE fingerprint = ?1 AND ${isShownTo('?2')}`,
  );
  const cardSenders = database.prepare(
    `SELECT DISTINCT m.sender FROM im_message m
     WHERE m.kind = 6 AND json_valid(m.ext) AND m.ext ->> '$.eventId' = ?1 AND ${isShownTo('?2')}`,
  );
  const beyond = (comparison: '<' | '>', order: 'DESC' | 'ASC') =>
    database.prepare(
      `SELECT CAST(seq AS TEXT) AS seq, ${MESSAGE} AS json FROM im_message m
       WHERE conversation = ?1 AND seq ${comparison} ?2 AND ${isShownTo('?3')}
       ORDER BY m.seq ${order} LIMIT ?4`,
    );
  const [older, newer] = [beyond('<', 'DESC'), beyond('>', 'ASC')];

  return {
    add(message: NewMessage): void {
      const { seq, conversation, fingerprint, sender, receiver, groupId } = message;
      const { kind, content, ext, sentAt } = message;
      insert.run(
        ...[seq, conversation, fingerprint, sender, receiver, groupId],
        ...[kind, content, ext, sentAt],
      );
    },

    find(fingerprint: string): StoredMessage | undefined {
      const row = byFingerprint.get(fingerprint);
      return (
        row && {
          seq: String(row.seq),
          conversation: String(row.conversation),
          fingerprint,
          sender: String(row.sender),
          receiver: String(row.receiver),
          groupId: row.group_id === null ? null : String(row.group_id),
          sentAt: Number(row.sent_at),
        }
      );
    },

    /** As JSON; undefined when this person can't see such a message. */
    shownTo: (userId: string, fingerprint: string) => {
      const row = shown.get(fingerprint, userId);
      return row && String(row.json);
    },

    /** Who has shown this person the card of a schedule or meeting. */
    cardSenders: (userId: string, eventId: string) =>
      cardSenders.all(eventId, userId).map(({ sender }) => String(sender)),

    /** The message as it is pushed: with the phone that it comes from. */
    liveJson: (seq: string, senderLoginId: string): string =>
      String(live.get(senderLoginId, seq)?.json),

    replace: (seq: string, { content, ext }: { content: string; ext: object }) =>
      void replace.run(content, JSON.stringify(ext), seq),

    recall: (seq: string) => void recall.run(seq),

    /** For this person only: whoever received the message keeps it. */
    deleteFor: (userId: string, seq: string) => void remove.run(userId, seq),

    /** Oldest first. `more` tells whether others follow in the direction of the page. */
    page({ userId, conversation, direction, cursor, limit }: PageRequest) {
      const forward = direction === 'AFTER';
      const from = direction === 'LATEST' ? LAST : cursor;
      const page: { seq: string; json: string }[] = [];
      let length = 0;
      let more = false;
      for (const row of (forward ? newer : older).iterate(conversation, from, userId, limit + 1)) {
        more = page.length === limit || length >= PAGE_LENGTH;
        if (more) break;
        const json = String(row.json);
        page.push({ seq: String(row.seq), json });
        length += json.length;
      }
      return { messages: forward ? page : page.reverse(), more };
    },
  };
}

/** Characters after which a page ends, so that no packet outgrows its frame. */
export const PAGE_LENGTH = 1_000_000;

/** The largest number that SQLite holds. */
export const LAST = String(2n ** 63n - 1n);

/** People see what reached them: nothing of a group that they were not in, nothing that they deleted. */
export const isShownTo = (userId: string) =>
  `m.seq <= (SELECT c.last_seq FROM im_conversation c
             WHERE c.user_id = ${userId} AND c.conversation = m.conversation)
   AND ${wasPresent(userId)}
   AND NOT EXISTS (SELECT 1 FROM im_deleted_message d
                   WHERE d.user_id = ${userId} AND d.seq = m.seq)`;

/** Ids of people are numbers on the wire, those of assistants texts. */
const userIdJson = (column: string) =>
  `iif(${column} GLOB '[0-9]*', CAST(${column} AS INTEGER), ${column})`;

/** One message as JSON: in pushes, history pages and synchronisation alike. `cmdId` is its typeu. */
export const MESSAGE = `json_object(
  'id', m.seq, 'msgSeq', m.seq, 'cmdId', m.group_id IS NULL,
  'msgFrom', ${userIdJson('m.sender')}, 'msgTo', ${userIdJson('m.receiver')},
  'groupId', CAST(m.group_id AS INTEGER),
  'combineId', iif(m.group_id IS NULL, m.conversation, NULL),
  'msgType', m.kind, 'msgContent', m.content, 'ext', m.ext, 'fingerPrint', m.fingerprint,
  'sendTime', m.sent_at, 'isRecall', m.recalled)`;

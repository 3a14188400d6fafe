/** All that a phone needs to start with: every conversation and its newest messages, in pages. */
import type { DatabaseSync } from 'node:sqlite';
import { isShownTo, MESSAGE } from '../chat/messages';
import type { Conversations } from '../conversations/conversations';
import {
  conversationRecord,
  type EventPage,
  messageRecord,
  type SyncRecord,
  upsertEvents,
} from './syncEvents';

/** Of each conversation; history pages bring the rest when somebody scrolls up. */
const MESSAGES = { ofLatest: 200, ofOthers: 20 };
const LATEST_CONVERSATIONS = 50;
/** In SQL. Once begun, a conversation is finished: it may drop behind others between two pages. */
const HOW_MANY = `iif(CAST(?2 AS INTEGER) > 0 OR (SELECT count(*) FROM (
    SELECT 1 FROM im_conversation own JOIN im_conversation later
      ON later.user_id = own.user_id AND later.change_seq > own.change_seq
    WHERE own.user_id = ?3 AND own.conversation = ?1 LIMIT ${LATEST_CONVERSATIONS}
  )) < ${LATEST_CONVERSATIONS}, ${MESSAGES.ofLatest}, ${MESSAGES.ofOthers})`;

/** Behind which record the next page goes on, and with which piece of the one that follows. */
interface Position {
  /** "SESSION", or "MESSAGE:" and the conversation's row id. */
  phase: string;
  afterId: string;
  chunkIndex: number;
}

export const START: Position = { phase: 'SESSION', afterId: '0', chunkIndex: 0 };

export function createSnapshots(database: DatabaseSync, conversations: Conversations) {
  const conversationsFrom = database.prepare(
    `SELECT CAST(id AS TEXT) AS id, conversation FROM im_conversation
     WHERE user_id = ? AND id >= ? ORDER BY id`,
  );
  const newestMessages = database.prepare(
    `SELECT CAST(seq AS TEXT) AS id FROM (
       SELECT m.seq FROM im_message m
       WHERE m.conversation = ?1 AND m.seq > ?2 AND ${isShownTo('?3')}
       ORDER BY m.seq DESC LIMIT ${HOW_MANY})
     ORDER BY seq`,
  );
  // One by one, since a page may end after the first: they can be long.
  const message = database.prepare(
    `SELECT fingerprint, ${MESSAGE} AS json FROM im_message m WHERE seq = ?`,
  );

  type Step = { phase: string; id: string; record: SyncRecord };

  function* recordsBehind(userId: string, { phase, afterId }: Position): Generator<Step> {
    const [kind, conversationId = '0'] = phase.split(':');
    if (kind === 'SESSION') {
      for (const row of conversationsFrom.all(userId, afterId)) {
        const id = String(row.id);
        const record = id === afterId ? undefined : conversations.record(id);
        if (record) yield { phase, id, record: conversationRecord(record) };
      }
    }
    for (const row of conversationsFrom.all(userId, conversationId)) {
      const begun = row.id === conversationId ? afterId : '0';
      for (const { id } of newestMessages.all(String(row.conversation), begun, userId)) {
        const record = messageRecord(message.get(id ?? null) ?? {});
        yield { phase: `MESSAGE:${row.id}`, id: String(id), record };
      }
    }
  }

  /** Fills the page; returns where the next one goes on, unless this is the last. */
  return function fillPage(
    page: EventPage,
    userId: string,
    from: Position,
    chunkSize: number,
  ): Position | undefined {
    let position = from;
    for (const { phase, id, record } of recordsBehind(userId, from)) {
      const pieces = upsertEvents(record, chunkSize);
      // A message that was taken back meanwhile has fewer pieces: it is sent whole.
      const first = position.chunkIndex < pieces.length ? position.chunkIndex : 0;
      for (const [chunkIndex, piece] of pieces.entries()) {
        if (chunkIndex < first) continue;
        if (page.isFull) return { ...position, chunkIndex };
        page.add(piece);
      }
      position = { phase, afterId: id, chunkIndex: 0 };
    }
    return undefined;
  };
}

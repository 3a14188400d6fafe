/**
 * Delta synchronisation: a phone names the change up to which it knows everything, and gets what
 * came later. A new phone, or one that stayed away too long, starts with a snapshot.
 */

import type { SQLOutputValue } from 'node:sqlite';
import { asNumber, asText } from '../../../src/core/read';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import type { Context } from '../../context';
import { readCount } from '../../records/paging';
import { toJson } from '../../replies';
import { isShownTo, MESSAGE } from '../chat/messages';
import { answer, type Command } from '../connection/commands';
import { type Conversations, readSequence } from '../conversations/conversations';
import { createSnapshots, START } from './snapshot';
import { conversationRecord, EventPage, event, messageRecord, upsertEvents } from './syncEvents';

export interface SyncSettings {
  /** Most events in one page, whatever the phone asks for. */
  pageSize: number;
  /** Records with a longer JSON text travel in pieces of this length. */
  chunkSize: number;
}

const SUCCESS = '000000';
const FULL_RESYNC = '000091';
/**
 * Counted per user, and applied when createSync runs.
 */
const REMEMBERED_CHANGES = 50_000;

/**
 * Prepares its statements once, trims change logs that have grown too long, and only then hands
 * out the two functions that work on them.
 */
export function createSync(
  { database, nextId }: Pick<Context, 'database' | 'nextId'>,
  conversations: Conversations,
  settings: SyncSettings,
) {
  // Merges the logged changes with the conversations, each of which stands once at its latest
  // change_seq. The inner query picks the lowest numbers after the cursor, the outer one puts them
  // in order again. It sorts by c.seq, the number: by the text of the same name, 10 would come
  // before 9.
  const changesAfter = database.prepare(
    `SELECT CAST(c.seq AS TEXT) AS seq, event, CAST(entity AS TEXT) AS entity FROM (
       SELECT seq, event, entity FROM im_change WHERE user_id = ?1 AND seq > ?2
       UNION ALL
       SELECT change_seq, 'SESSION_UPSERT', id FROM im_conversation
       WHERE user_id = ?1 AND change_seq > ?2
       ORDER BY 1 LIMIT ?3) c
     ORDER BY c.seq`,
  );
  // One by one, since a page may end after the first: they can be long.
  const shownMessage = database.prepare(
    `SELECT m.fingerprint, ${MESSAGE} AS json FROM im_message m
     WHERE m.seq = ?1 AND ${isShownTo('?2')}`,
  );
  // A cursor is inside from the forgotten mark up to the newest change, both included. With
  // forgotten 40, change 90 and conversation 70, newest is 90: 40 and 90 may go on with changes,
  // 39 and 91 need a snapshot. The cast is needed because SQLite ranks a text above every number.
  const bounds = database.prepare(
    `SELECT CAST(max(forgotten, change, conversation) AS TEXT) AS newest,
       CAST(?2 AS INTEGER) NOT BETWEEN forgotten AND max(forgotten, change, conversation)
         AS is_outside
     FROM (SELECT
       coalesce((SELECT seq FROM im_forgotten WHERE user_id = ?1), 0) AS forgotten,
       coalesce((SELECT max(seq) FROM im_change WHERE user_id = ?1), 0) AS change,
       coalesce((SELECT max(change_seq) FROM im_conversation WHERE user_id = ?1), 0) AS conversation)`,
  );
  const forget = database.prepare('DELETE FROM im_change WHERE user_id = ? AND seq <= ?');
  const rememberForgotten = database.prepare('INSERT OR REPLACE INTO im_forgotten VALUES (?, ?)');
  const tooMany = database.prepare(
    'SELECT user_id FROM im_change GROUP BY user_id HAVING count(*) > ?',
  );
  // Skips the newest changes that may stay and names the next one. With 50,003 changes and an
  // offset of 50,000 that is the third oldest, so three are deleted.
  const oldestToForget = database.prepare(
    `SELECT CAST(seq AS TEXT) AS seq FROM im_change WHERE user_id = ?
     ORDER BY im_change.seq DESC LIMIT 1 OFFSET ?`,
  );
  const fillWithSnapshot = createSnapshots(database, conversations);

  function sendPage(command: Command): void {
    const { userId, fields } = command;
    const after = readSequence(fields.afterSyncSeq);
    const page = new EventPage(readCount(fields.limit, settings.pageSize, settings.pageSize));
    const state = bounds.get(userId, after);
    const newest = String(state?.newest);
    const isNewPhone = after === '0';
    // The third reason is a snapshot already under way: the phone names its phase to get the next
    // page.
    const isSnapshot = isNewPhone || state?.is_outside === 1 || asText(fields.snapshotPhase);
    const position = isSnapshot
      ? snapshot(page, command, { newest, isNewPhone })
      : changes(page, userId, after);
    // The events are JSON already and are only joined. Cutting the opening brace off the members
    // puts them into the same object, behind the events.
    const members = toJson({ ...position, serverSyncSeq: BigInt(newest) });
    answer(
      command,
      TypeuEnum.SYNC_DELTA_PAGE,
      `{"code":"${isSnapshot ? FULL_RESYNC : SUCCESS}",` +
        `"value":{"events":[${page.events.join()}],${members.slice(1)}}`,
    );
  }

  // The page is checked before each row, not within one, so all pieces of a long record go out
  // together and the cursor never stops in the middle of it. A row without events still moves the
  // cursor, or the phone would be sent back to it.
  function changes(page: EventPage, userId: string, after: string) {
    const rows = changesAfter.all(userId, after, settings.pageSize + 1);
    let reached = after;
    for (const row of rows) {
      if (page.isFull) break;
      page.add(...eventsOf(row, userId));
      reached = String(row.seq);
    }
    return {
      nextSyncSeq: BigInt(reached),
      hasMore: rows.length > 0 && reached !== rows.at(-1)?.seq,
      fullResyncRequired: false,
    };
  }

  // Reads the record as it is now, not as it was when the change was noted. What can no longer be
  // found gives no event. Only upserts are cut into pieces; other events of a message carry just
  // its key, those of a conversation its whole record.
  function eventsOf(row: Record<string, SQLOutputValue>, userId: string): string[] {
    const name = String(row.event);
    if (name.startsWith('MESSAGE')) {
      const message = shownMessage.get(row.entity ?? null, userId);
      // The user has deleted it since.
      if (!message) return [];
      const record = messageRecord(message);
      if (name === 'MESSAGE_UPSERT') return upsertEvents(record, settings.chunkSize);
      return [event(name, record.key, toJson({ fingerPrint: record.key }))];
    }
    const conversation = conversations.record(String(row.entity));
    if (!conversation) return [];
    const record = conversationRecord(conversation);
    return name === 'SESSION_UPSERT'
      ? upsertEvents(record, settings.chunkSize)
      : [event(name, record.key, record.json)];
  }

  /** The cursor moves at the snapshot's end, to where the changes stood at its beginning. */
  function snapshot(
    page: EventPage,
    { userId, fields }: Command,
    { newest, isNewPhone }: { newest: string; isNewPhone: boolean },
  ) {
    const phase = asText(fields.snapshotPhase);
    const from = phase
      ? {
          phase,
          afterId: readSequence(fields.snapshotAfterId),
          chunkIndex: asNumber(fields.snapshotChunkIndex) ?? 0,
        }
      : START;
    // A new phone has nothing to forget, or holds the messages of another account.
    if (!phase && !isNewPhone) page.add(event('FULL_RESET', userId, '{}'));
    const next = fillWithSnapshot(page, userId, from, settings.chunkSize);
    // Later pages take the number that the phone sends back, not the newest one. If a snapshot
    // starts at 90 and changes 91 to 95 arrive meanwhile, the phone goes on from 90 and still gets
    // them.
    const snapshotSyncSeq = BigInt(phase ? readSequence(fields.snapshotSyncSeq) : newest);
    return {
      nextSyncSeq: snapshotSyncSeq,
      hasMore: next !== undefined,
      fullResyncRequired: true,
      ...(next && {
        snapshotSyncSeq,
        snapshotPhase: next.phase,
        snapshotAfterId: BigInt(next.afterId),
        snapshotChunkIndex: next.chunkIndex,
      }),
    };
  }

  /** Whoever has not seen all of these changes starts again from a snapshot. */
  function forgetUpTo(userId: string, seq: string): void {
    // The two belong together: without the remembered number, bounds would accept an older cursor,
    // and the phone would miss the deleted changes without notice.
    forget.run(userId, seq);
    rememberForgotten.run(userId, seq);
  }

  for (const { user_id } of tooMany.all(REMEMBERED_CHANGES)) {
    const seq = oldestToForget.get(String(user_id), REMEMBERED_CHANGES)?.seq;
    forgetUpTo(String(user_id), String(seq));
  }

  // With a fresh number as the mark, every phone whose cursor is lower falls outside the bounds
  // and gets a snapshot.
  return { sendPage, forgetChanges: (userId: string) => forgetUpTo(userId, nextId()) };
}

/**
 * The storage side of delta sync: how far the changes of the account are known, the user's commands
 * that the server has not confirmed, and the pages of changes.
 */

import { decimalOrder } from '../../core/ids';
import { parseOrNothing } from '../../core/json';
import type { Queries } from '../../platform/storage/database.types';
import { among, fromJsonOrDefault } from '../database/bulk';
import { readConfig, writeConfig } from '../database/config';
import { columnsOf, OWNER, SCHEMA, type SessionRow, SYNC_OWNER, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';
import { expectGaps } from '../messages/historyGapDAO';
import { MessageLocalStatus, READER, wasDeleted } from '../messages/messageRows';
import { type NewMessage, replaceMessages } from '../messages/storeMessages';
import { backfillPresentation } from '../sessions/presentation';
import { correctTimes } from '../sessions/serverSessions';
import { parseSyncJson, type SyncEvent } from './syncEnvelope';
import { readRecord, readSyncEvent, type SnapshotChunk, type SyncChange } from './syncEvents';
import { applySessionChanges, peersOf } from './syncSessions';

/** 35 reads, 36 pins or mutes, 37 deletes a conversation. */
export type SessionCommandType = 35 | 36 | 37;
export const DELETION: SessionCommandType = 37;
const PREFERENCE: SessionCommandType = 36;

/** A change that the user made to a conversation, kept until the server confirms it. */
export interface SessionCommand {
  id: string;
  typeu: SessionCommandType;
  payload: object;
}

const CURSOR = 'last_sync_seq';

const decided = (name: 'top' | 'mute') => `(SELECT payload ->> '${name}' FROM sync_outbox
  WHERE typeu = ${PREFERENCE} AND payload ->> '${name}' IS NOT NULL AND user_id = ${OWNER}
    AND (group_id = payload ->> 'groupId' OR friend_id = payload ->> 'friendId')
  ORDER BY sync_outbox.rowid DESC LIMIT 1)`;
/** What the user has just pinned or muted stays so: the server may answer before it has heard of it. */
const KEEP_DECISIONS = `UPDATE session
  SET is_top = COALESCE(${decided('top')}, is_top), mute = COALESCE(${decided('mute')}, mute)
  WHERE EXISTS (SELECT 1 FROM sync_outbox WHERE typeu = ${PREFERENCE})`;

/** A message that the server has numbered, in the conversation that the `payload` of a command names. */
const IS_IN_CONVERSATION = `seq_local = 0 AND (
  group_id = payload ->> 'groupId' OR combine_id IN (
    ${OWNER} || '-' || (payload ->> 'friendId'), (payload ->> 'friendId') || '-' || ${OWNER}
  ))`;

export const syncDAO = {
  getCursor: async () => (await readConfig(database(), CURSOR)) ?? '0',

  resetCursor: async (value = '0') => writeConfig(database(), CURSOR, value),

  /** Another user starts from the beginning, without the messages that they once deleted here. */
  ensureCursorOwner: async (userId: string) =>
    database().transaction(async tx => {
      const owner = await readConfig(tx, SYNC_OWNER);
      if (owner !== null && owner !== userId) await writeConfig(tx, CURSOR, '0');
      if (((await readConfig(tx, CURSOR)) ?? '0') === '0') await expectGaps(tx);
      if (owner === userId) return;
      await writeConfig(tx, SYNC_OWNER, userId);
      await tx.run(
        `DELETE FROM im_message_send WHERE finger_print IN (
           SELECT finger_print FROM deleted_message WHERE user_id = ?
         )`,
        [userId],
      );
    }),

  /** A command that is stored already stays as it is. */
  enqueueOutbox: (id: string, typeu: SessionCommandType, payload: object) =>
    execute(
      `INSERT OR IGNORE INTO sync_outbox (id, typeu, payload, created_at, last_message)
       SELECT ?1, ?2, payload, ?4, IIF(?2 = ${DELETION}, COALESCE((
         SELECT msg_seq FROM im_message_send WHERE ${IS_IN_CONVERSATION}
         ORDER BY ${decimalOrder('msg_seq', 'DESC')} LIMIT 1
       ), '0'), NULL)
       FROM (SELECT ?3 AS payload)`,
      id,
      typeu,
      JSON.stringify(payload),
      Date.now(),
    ),

  /** As they were stored. */
  async listOutbox(): Promise<SessionCommand[]> {
    const rows = await database().all<Omit<SessionCommand, 'payload'> & { payload: string }>(
      'SELECT id, typeu, payload FROM sync_outbox ORDER BY rowid',
    );
    return rows.map(row => ({ ...row, payload: JSON.parse(row.payload) }));
  },

  deleteOutbox: (id: string) => execute('DELETE FROM sync_outbox WHERE id = ?', id),

  /** Where somebody has written since, the conversation stays: the server would hide the message too. */
  withdrawDeletions: () =>
    execute(
      `DELETE FROM sync_outbox WHERE typeu = ${DELETION} AND EXISTS (
         SELECT 1 FROM im_message_send
         WHERE ${IS_IN_CONVERSATION}
           AND (LENGTH(msg_seq), msg_seq) > (LENGTH(last_message), last_message)
           AND INSTR(msg_from || '-', ${OWNER} || '-') <> 1
       )`,
    ),

  /** Sign-out: commands, and pieces of records that never became whole. */
  clearOutbox: async () =>
    database().transaction(async tx => {
      await tx.run('DELETE FROM sync_outbox');
      await tx.run('DELETE FROM sync_snapshot_chunk');
    }),

  /** All events together with the cursor behind them, or nothing. */
  async applyPage(events: readonly SyncEvent[], nextSyncSeq: string): Promise<void> {
    const changes = events.map(readSyncEvent);
    if (changes.some(({ kind }) => kind === 'reset')) await forgetSynchronisedMessages();
    await database().transaction(async tx => {
      const whole = await joinChunks(tx, changes);
      await applyToMessages(tx, whole);
      await applyToSessions(tx, whole);
      await writeConfig(tx, CURSOR, nextSyncSeq);
    });
  },
};

/**
 * Those of the signed-in user: what other accounts of this device read stays theirs. In portions, so
 * that a screen never waits long. Cut off in the middle, the cursor still stands where the server
 * answers with all of them again.
 */
async function forgetSynchronisedMessages(): Promise<void> {
  let after = '0';
  for (let end = await endOfPortion(after); end; end = await endOfPortion(after)) {
    const portion = 'id > CAST(? AS INTEGER) AND id <= CAST(? AS INTEGER) AND local_status = ?';
    const args = [after, end, MessageLocalStatus.COMPLETED];
    await database().run(
      `UPDATE im_message_send SET readers = REPLACE(readers, ${READER}, '')
       WHERE ${portion} AND INSTR(readers, ${READER})`,
      args,
    );
    await database().run(
      `DELETE FROM im_message_send WHERE ${portion} AND NOT ${IS_OF_OTHERS}`,
      args,
    );
    after = end;
  }
  // What the user wrote into a group stays with those who read it there, and is shown to the user.
  await expectGaps(database());
}

async function endOfPortion(after: string): Promise<string | null | undefined> {
  const row = await database().first<{ end: string | null }>(
    `SELECT CAST(MAX(id) AS TEXT) AS end FROM (
       SELECT id FROM im_message_send WHERE id > CAST(? AS INTEGER) ORDER BY id LIMIT 1000
     )`,
    [after],
  );
  return row?.end;
}

const IS_OF_OTHERS = `COALESCE(
  IIF(group_id IS NULL, NOT INSTR('-' || combine_id || '-', '-' || ${OWNER} || '-'), readers <> ''), 0)`;

/** A record whose last missing piece arrives takes the place of that piece; others wait. */
async function joinChunks(tx: Queries, changes: readonly SyncChange[]): Promise<SyncChange[]> {
  const whole: SyncChange[] = [];
  for (const change of changes) {
    if (change.kind === 'reset') await tx.run('DELETE FROM sync_snapshot_chunk');
    const record = change.kind === 'chunk' ? await addChunk(tx, change.chunk) : change;
    if (record) whole.push(record);
  }
  return whole;
}

async function addChunk(tx: Queries, chunk: SnapshotChunk): Promise<SyncChange | undefined> {
  const { entityType, entityKey, chunkIndex, chunkCount, data } = chunk;
  const ofRecord = 'FROM sync_snapshot_chunk WHERE entity_type = ?1 AND entity_key = ?2';
  // The first piece opens a new set: what is left of an older one belongs to another text.
  if (chunkIndex === 0) await tx.run(`DELETE ${ofRecord}`, [entityType, entityKey]);
  await tx.run(
    `INSERT OR REPLACE INTO sync_snapshot_chunk
       (entity_type, entity_key, chunk_index, chunk_count, data) VALUES (?, ?, ?, ?, ?)`,
    [entityType, entityKey, chunkIndex, chunkCount, JSON.stringify(data)],
  );
  const pieces = await tx.all<{ data: string }>(
    `SELECT data ${ofRecord} AND chunk_count = ?3 AND (SELECT COUNT(*) ${ofRecord}) = ?3
     ORDER BY chunk_index`,
    [entityType, entityKey, chunkCount],
  );
  if (pieces.length < chunkCount) return undefined;
  await tx.run(`DELETE ${ofRecord}`, [entityType, entityKey]);
  return readRecord(entityType, entityKey, parseSyncJson(pieces.map(textOf).join('')));
}

/** An older version stored a piece as it came. */
function textOf({ data }: { data: string }): string {
  const text = parseOrNothing(data);
  return typeof text === 'string' ? text : data;
}

/** Of several versions of a message the last one counts, but a recall is for good. */
async function applyToMessages(tx: Queries, changes: readonly SyncChange[]): Promise<void> {
  const messages = new Map<string, NewMessage>();
  const recalled = new Set<string>();
  for (const change of changes) {
    if (change.kind === 'reset') messages.clear();
    if (change.kind === 'recall') recalled.add(change.fingerprint);
    if (change.kind === 'message') {
      messages.set(change.message.finger_print, change.message);
      if (change.message.is_recall) recalled.add(change.message.finger_print);
    }
  }
  if (messages.size > 0) await replaceMessages(tx, [...messages.values()]);
  if (recalled.size > 0) {
    await tx.run(`UPDATE im_message_send SET is_recall = 1 WHERE ${among('finger_print')}`, [
      JSON.stringify([...recalled]),
    ]);
  }
}

const SESSION_COLUMNS = Object.keys(SCHEMA.session.columns);

async function applyToSessions(tx: Queries, changes: readonly SyncChange[]): Promise<void> {
  const peers = peersOf(changes);
  if (peers.length === 0) return;
  const sessions = changes.flatMap(change => (change.kind === 'session' ? change.of : []));
  await correctTimes(tx, sessions);
  const stored = await tx.all<SessionRow>(
    `SELECT ${columnsOf(TABLES.SESSION)} FROM session
     WHERE session.friend_id IN (SELECT value FROM json_each(?1))
        OR session.group_id IN (SELECT value FROM json_each(?1))`,
    [JSON.stringify(peers)],
  );
  const deleted = await tx.all<{ value: string }>(
    `SELECT value FROM json_each(?) WHERE ${wasDeleted('msg_seq', 'value')}`,
    [JSON.stringify(sessions.map(session => session.msg_seq))],
  );
  // The server's row replaces one that this device began for the same conversation.
  await tx.run(
    `INSERT OR REPLACE INTO session (${SESSION_COLUMNS.join(', ')})
     SELECT ${SESSION_COLUMNS.map(column => fromJsonOrDefault(TABLES.SESSION, column)).join(', ')}
     FROM json_each(?)`,
    [JSON.stringify(applySessionChanges(stored, changes, new Set(deleted.map(row => row.value))))],
  );
  await tx.run(KEEP_DECISIONS);
  await backfillPresentation(tx, sessions);
}

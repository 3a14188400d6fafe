/** What every statement on the message table shares: conversations, pages, the merge of extras. */
import type { SqlValue } from '../../platform/storage/database.types';
import { columnsOf, type MessageRow, OWNER, TABLES } from '../database/schema';
import { database } from '../database/sqliteService';

export enum MessageLocalStatus {
  /** Not acknowledged yet. */
  PENDING = 0,
  /** Acknowledged by the server, or received. */
  COMPLETED = 1,
  TIMEOUT = 2,
  FAILED = 3,
}

export interface Condition {
  where: string;
  args: readonly SqlValue[];
}

export const condition = (where: string, ...args: SqlValue[]): Condition => ({ where, args });

export const inChat = (combineId: string) =>
  condition('combine_id = ? AND group_id IS NULL', combineId);

export const inGroup = (groupId: string | null) => condition('group_id = ?', groupId);

const joinedBy =
  (operator: string) =>
  (...conditions: readonly Condition[]): Condition => ({
    where: conditions.map(({ where }) => `(${where})`).join(` ${operator} `),
    args: conditions.flatMap(({ args }) => args),
  });

export const allOf = joinedBy('AND');
export const anyOf = joinedBy('OR');

/**
 * The place of a message in its conversation, the same on every device: within a second the server's
 * sequence decides, and what has none yet comes last.
 */
export const POSITION = ['send_time', 'seq_local', 'LENGTH(msg_seq)', 'msg_seq', 'rowid'];
export const NEWEST_FIRST = POSITION.map(part => `${part} DESC`).join(', ');
export const OLDEST_FIRST = POSITION.join(', ');

/** By the place that the message had when it was read. */
export const isBefore = ({ send_time, seq_local, msg_seq, id }: MessageRow) =>
  condition(
    `(${POSITION}) < (?, ?, LENGTH(?), ?, CAST(? AS INTEGER))`,
    ...[send_time, seq_local, msg_seq, msg_seq, id],
  );

/** As it stands among the `readers` of a group's message. */
export const READER = `' ' || ${OWNER} || ' '`;

/**
 * All accounts share the table. What another one wrote but never sent stays its own, and so does
 * what only that one was given of a group. Without readers it is for all: in a chat of two, or where
 * a full device had no room yet to note them.
 */
export const isForOwner = condition(
  `msg_from = COALESCE(${OWNER}, msg_from)
   OR (local_status = ? AND COALESCE(INSTR(readers, ${READER}), 1))`,
  MessageLocalStatus.COMPLETED,
);

/** Whether the signed-in user deleted the message here whose column has this value, both as SQL. */
export const wasDeleted = (column: 'finger_print' | 'msg_seq', value: string) =>
  `EXISTS (
    SELECT 1 FROM deleted_message
    WHERE ${column} = ${value} AND COALESCE(user_id, ${OWNER}) IS ${OWNER}
  )`;

export async function readMessages(
  conditions: Condition,
  { page = 1, pageSize, order = NEWEST_FIRST }: { page?: number; pageSize: number; order?: string },
): Promise<MessageRow[]> {
  const { where, args } = allOf(conditions, isForOwner);
  return database().all(
    `SELECT ${columnsOf(TABLES.MESSAGE)} FROM im_message_send
     WHERE ${where} ORDER BY ${order} LIMIT ? OFFSET ?`,
    [...args, pageSize, (page - 1) * pageSize],
  );
}

/**
 * The extra to store where the server's replaces a stored one, both as SQL: the transcript of a
 * voice message exists only on this device.
 */
export const keepLocalExtra = (stored: string, incoming: string) => `CASE
  WHEN ${stored} LIKE '%"voiceText%' AND json_valid(${stored})
    AND json_valid(COALESCE(${incoming}, ${stored}))
  THEN json_patch(
    json_patch('{}', json_object(
      'voiceText', ${stored} -> '$.voiceText',
      'voiceTextError', ${stored} -> '$.voiceTextError'
    )),
    COALESCE(${incoming}, ${stored})
  )
  ELSE ${incoming} END`;

/** Packets that must reach the server: kept here until it has acknowledged or refused them. */
import { columnsOf, type Row, TABLES } from '../database/schema';
import { database, execute } from '../database/sqliteService';

/** As much of a packet as the outbox needs to know; all of it is stored. */
export interface OutgoingPacket {
  type: number;
  dataContent?: string;
  from?: string;
  to?: string;
  fp?: string;
  typeu?: number;
  QoS?: boolean;
}

export interface MessageOutboxEntry {
  fingerPrint: string;
  protocol: OutgoingPacket;
  /** Epoch milliseconds, also below. */
  createdAt: number;
  attemptCount: number;
  lastAttemptAt: number | null;
}

export type MessageOutboxDAO = typeof messageOutboxDAO;

export const messageOutboxDAO = {
  /** A packet that is stored again keeps its place and its count of attempts. */
  async enqueue(packet: OutgoingPacket, createdAt = Date.now()): Promise<void> {
    if (!packet.fp) throw new Error('message outbox protocol requires fingerprint');
    await execute(
      `INSERT INTO message_outbox (finger_print, protocol_json, created_at) VALUES (?, ?, ?)
       ON CONFLICT (finger_print) DO UPDATE SET protocol_json = excluded.protocol_json`,
      packet.fp,
      JSON.stringify(packet),
      createdAt,
    );
  },

  /** As they were stored, which is how they are sent. Times don't tell: clocks are set back. */
  async listOrdered(): Promise<MessageOutboxEntry[]> {
    const rows = await database().all<Row<'message_outbox'>>(
      `SELECT ${columnsOf(TABLES.MESSAGE_OUTBOX)} FROM message_outbox ORDER BY rowid`,
    );
    return rows.map(row => ({
      fingerPrint: row.finger_print,
      protocol: JSON.parse(row.protocol_json),
      createdAt: row.created_at,
      attemptCount: row.attempt_count,
      lastAttemptAt: row.last_attempt_at,
    }));
  },

  markAttempt: (fingerPrint: string, at = Date.now()) =>
    execute(
      `UPDATE message_outbox SET attempt_count = attempt_count + 1, last_attempt_at = ?
       WHERE finger_print = ?`,
      at,
      fingerPrint,
    ),

  delete: (fingerPrint: string) =>
    execute('DELETE FROM message_outbox WHERE finger_print = ?', fingerPrint),

  clear: () => execute('DELETE FROM message_outbox'),

  async count(): Promise<number> {
    const row = await database().first<{ entries: number }>(
      'SELECT COUNT(*) AS entries FROM message_outbox',
    );
    return row?.entries ?? 0;
  },
};

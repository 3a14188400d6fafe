import { extractPureUserId } from '../../core/ids';
import { isOnlyOnDevice, readStoredMessage } from '../../core/messages/content';
import { asFields, asList, asNumber, asText, asTextList, type Fields } from '../../core/read';
import { MessageLocalStatus, type NewMessage } from '../../storage';
import { database } from '../../storage/database/sqliteService';
import { insertMessages } from '../../storage/messages/storeMessages';
import type { MigrationSessionMeta } from '../wire/packets';
import { conversationOf } from './collector';

/** A write for each batch would spend nine tenths of the time on committing. */
const PER_WRITE = { rows: 5000, characters: 4_000_000 };

export interface BatchResult {
  newCount: number;
  /** Stored already, or deleted on this phone. */
  skipCount: number;
  failedCount: number;
  /** As the source knows them. */
  failedIds?: string[];
}

/**
 * The messages of one conversation on their way into the database. A batch is answered from what is
 * known to be there and written with many others, while the next ones arrive. Only `flush` says
 * that they are stored.
 */
export class IncomingMessages {
  private waiting: NewMessage[] = [];
  private characters = 0;
  private lastWrite: Promise<unknown> = Promise.resolve();

  private constructor(
    private readonly session: MigrationSessionMeta,
    private readonly accountId: string,
    /** Only for counting: the insert itself leaves out what is stored or deleted. */
    private readonly known: Set<string>,
  ) {}

  static async prepare(
    session: MigrationSessionMeta,
    accountId: string,
  ): Promise<IncomingMessages> {
    const { groupId, combineId } = conversationOf(session, accountId);
    const found = await database().first<{ known: string }>(
      `SELECT json_group_array(finger_print) AS known FROM (
         SELECT finger_print FROM im_message_send
         WHERE ${groupId ? "group_id = ?1 AND INSTR(readers, ' ' || ?2 || ' ')" : 'combine_id = ?1'}
         UNION ALL SELECT finger_print FROM deleted_message WHERE COALESCE(user_id, ?2) = ?2
       )`,
      [groupId ?? combineId, accountId],
    );
    const known = new Set(asTextList(JSON.parse(found?.known ?? '[]')));
    return new IncomingMessages(session, accountId, known);
  }

  /** Rejects, and takes nothing, when a row belongs to another conversation. */
  async add(batch: unknown): Promise<BatchResult> {
    const rows = asList(batch).map(asFields);
    if (!rows.every(belongsTo(this.session, this.accountId))) {
      throw new Error('MIGRATION_ACCOUNT_MISMATCH');
    }
    const failedIds: string[] = [];
    let newCount = 0;
    for (const row of rows) {
      const message = readMessage(row, this.accountId);
      if (!message) failedIds.push(asText(row.id) ?? '');
      if (!message || this.known.has(message.finger_print)) continue;
      this.known.add(message.finger_print);
      this.waiting.push(message);
      this.characters += (message.msg_content?.length ?? 0) + (message.ext?.length ?? 0);
      newCount += 1;
    }
    if (this.waiting.length >= PER_WRITE.rows || this.characters >= PER_WRITE.characters) {
      await this.startWrite();
    }
    return {
      newCount,
      skipCount: rows.length - newCount - failedIds.length,
      failedCount: failedIds.length,
      ...(failedIds.length > 0 && { failedIds }),
    };
  }

  /** Rejects when any write has failed. */
  async flush(): Promise<void> {
    await this.startWrite();
    await this.lastWrite;
  }

  /** One at a time, so that the source can't run away from a slow disk. */
  private async startWrite(): Promise<void> {
    await this.lastWrite;
    if (this.waiting.length === 0) return;
    // Oldest first: where time and sequence are alike, the order of storing decides.
    this.lastWrite = insertMessages(database(), this.waiting.reverse());
    // It may fail before anybody waits for it.
    this.lastWrite.catch(() => {});
    this.waiting = [];
    this.characters = 0;
  }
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
  const sequence = asText(row.msg_seq) ?? '0';
  // Sequences are sent to the server, to say where a page of history begins.
  if (!fingerprint || typeof row.msg_from !== 'string' || !/^\d+$/.test(sequence)) return null;
  // A source that does not say so: a time has 13 digits, a sequence of the server more.
  const isSequenceLocal =
    row.seq_local ?? (!row.server_id && (sequence === '0' || sequence.length === 13));
  // The outbox stays behind: nobody would ever send it. Older versions gave its status also to what had
  // been sent before there was one, which has the server's number or names the sender's device.
  const isUnsent =
    userOf(row.msg_from) === accountId &&
    (row.local_status === MessageLocalStatus.PENDING
      ? isSequenceLocal && row.msg_from === accountId
      : row.local_status !== MessageLocalStatus.COMPLETED);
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

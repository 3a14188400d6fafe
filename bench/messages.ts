/** Messages for a phone's database, and the plainest way to get them there. */

import { generateCombineId } from '../src/core/ids';
import { beijingTime } from '../src/core/time/beijingTime';
import { MessageLocalStatus, type MessageRow, sqliteService } from '../src/storage';

export const OWN = '1000000000000000001';
export const FRIEND = '1000000000000000002';

export type StoredMessage = Omit<MessageRow, 'id'>;

const START = Date.UTC(2025, 0, 6);
let count = 0;

/** Each is newer than those before. */
export const textsFrom = (from: string, to: string, n: number): StoredMessage[] =>
  Array.from({ length: n }, () => {
    count += 1;
    const msg_seq = String(1_700_000_000_000_000_000n + BigInt(count));
    return {
      msg_from: from,
      msg_to: to,
      group_id: null,
      cmd_id: null,
      msg_seq,
      msg_content: `明天上午十点开会，请带上报告和样品，地点在三楼会议室。${count}`,
      send_time: beijingTime(START + count * 60_000),
      msg_type: 0,
      finger_print: crypto.randomUUID(),
      ext: null,
      combine_id: generateCombineId(from, to),
      server_id: msg_seq,
      local_status: MessageLocalStatus.COMPLETED,
      is_recall: 0,
      seq_local: 0,
      readers: null,
    };
  });

/** SQLite takes at most 32,766 bound values. */
const ROWS_A_STATEMENT = 1000;

/** What the database can do at best: nothing but INSERT, in one transaction. */
export async function insertPlainly(messages: readonly StoredMessage[]): Promise<void> {
  const [first] = messages;
  if (!first) return;
  const columns = Object.keys(first);
  const row = `(${columns.map(() => '?').join()})`;
  await sqliteService.getDatabase().transaction(async tx => {
    for (let at = 0; at < messages.length; at += ROWS_A_STATEMENT) {
      const rows = messages.slice(at, at + ROWS_A_STATEMENT);
      await tx.run(
        `INSERT INTO im_message_send (${columns}) VALUES ${rows.map(() => row).join()}`,
        rows.flatMap(message => Object.values(message)),
      );
    }
  });
}

/**
 * Where the stored history of a conversation may have holes. A snapshot brings only the newest
 * messages, and these need not reach down to what was stored before it.
 */
import { compareDecimal } from '../../core/ids';
import type { Queries } from '../../platform/storage/database.types';
import type { Row } from '../database/schema';
import { database, execute } from '../database/sqliteService';

type Conversation = { combineId: string } | { groupId: string };

export type HistoryGap = Pick<Row<'history_gap'>, 'below'>;

export const historyGapDAO = {
  /** Null when nothing is missing between the oldest stored message and the newest. */
  get: async (conversation: Conversation): Promise<HistoryGap | null> =>
    database().first('SELECT below FROM history_gap WHERE conversation = ?', [keyOf(conversation)]),

  /** From this sequence on nothing is missing. */
  async narrow(conversation: Conversation, sequence: string): Promise<void> {
    const gap = await historyGapDAO.get(conversation);
    if (!gap || !reachesAbove(gap, sequence)) return;
    await execute(
      'UPDATE history_gap SET below = ? WHERE conversation = ?',
      sequence,
      keyOf(conversation),
    );
  },

  close: (conversation: Conversation) =>
    execute('DELETE FROM history_gap WHERE conversation = ?', keyOf(conversation)),
};

/** Messages that are newer than this sequence may be missing. */
export const reachesAbove = ({ below }: HistoryGap, sequence: string) =>
  below === null || compareDecimal(below, sequence) > 0;

/** Before a snapshot or an import: no stored conversation, or this one, is known to be whole any more. */
export async function expectGaps(queries: Queries, only?: Conversation): Promise<void> {
  if (only) {
    await queries.run('INSERT OR REPLACE INTO history_gap (conversation) VALUES (?)', [
      keyOf(only),
    ]);
    return;
  }
  await queries.run(
    `INSERT OR REPLACE INTO history_gap (conversation)
     SELECT DISTINCT combine_id FROM im_message_send WHERE combine_id IS NOT NULL
     UNION ALL SELECT DISTINCT group_id FROM im_message_send WHERE group_id IS NOT NULL`,
  );
}

const keyOf = (conversation: Conversation) =>
  'groupId' in conversation ? conversation.groupId : conversation.combineId;

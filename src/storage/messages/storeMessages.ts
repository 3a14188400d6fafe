/** Writes whole messages, many in one statement. What was deleted on this device never comes back. */
import { beijingNow } from '../../core/time/beijingTime';
import type { Queries } from '../../platform/storage/database.types';
import { inSlices } from '../database/bulk';
import type { MessageRow } from '../database/schema';
import { keepLocalExtra, MessageLocalStatus, READER, wasDeleted } from './messageRows';

type Needed = 'msg_from' | 'msg_to' | 'msg_seq' | 'msg_type' | 'finger_print';
/** These the database knows by itself. */
type Own = 'id' | 'readers';

/** `seq_local` is 1 while `msg_seq` is a time of this device. Without a time it was sent now. */
export type NewMessage = Pick<MessageRow, Needed> & Partial<Omit<MessageRow, Needed | Own>>;

/**
 * Resolves to the fingerprints that were new to the signed-in user: neither known already nor
 * deleted on this device.
 */
export async function insertMessages(
  queries: Queries,
  messages: readonly NewMessage[],
): Promise<string[]> {
  const rows = await queries.all<Pick<MessageRow, 'finger_print'>>(
    `${INSERT} ON CONFLICT (finger_print) DO UPDATE SET readers = ${READERS}
     WHERE im_message_send.readers IS NOT ${READERS} RETURNING finger_print`,
    [JSON.stringify(messages.map(toValues))],
  );
  return rows.map(row => row.finger_print);
}

/**
 * What the server has replaces what is stored, save recalls and what it does not know. An attempt to
 * send replaces an earlier attempt only: the server may have had the message all along.
 */
export const replaceMessages = (queries: Queries, messages: readonly NewMessage[]): Promise<void> =>
  inSlices(messages.map(toValues), async json => {
    await queries.run(`${INSERT} ${REPLACE}`, [json]);
    const unnumbered = await queries.first('SELECT 1 FROM deleted_message WHERE msg_seq IS NULL');
    if (unnumbered) await queries.run(NUMBER_DELETED, [json]);
  });

/** What is stored of a message. Empty texts are stored as nothing, since conditions ask for NULL. */
const VALUES: { [C in keyof Omit<MessageRow, Own>]: (message: NewMessage) => MessageRow[C] } = {
  msg_from: message => message.msg_from,
  msg_to: message => message.msg_to,
  group_id: message => message.group_id || null,
  cmd_id: message => message.cmd_id || null,
  msg_seq: message => message.msg_seq,
  msg_content: message => message.msg_content || null,
  send_time: message => message.send_time || beijingNow(),
  msg_type: message => message.msg_type,
  finger_print: message => message.finger_print,
  ext: message => message.ext || null,
  combine_id: message => message.combine_id || null,
  server_id: message => message.server_id || null,
  local_status: message => message.local_status ?? MessageLocalStatus.PENDING,
  is_recall: message => message.is_recall ?? 0,
  seq_local: message => message.seq_local ?? 0,
};
const WRITTEN = Object.keys(VALUES);
const VALUE_OF = Object.values(VALUES);

/** As a list: SQLite takes lists apart twice as fast as objects, and in its own format faster still. */
const toValues = (message: NewMessage) => VALUE_OF.map(read => read(message));

const given = (column: keyof typeof VALUES) => `value ->> ${WRITTEN.indexOf(column)}`;

/** The mark is looked up in the same statement: a deletion can't slip in between. */
const INSERT = `INSERT INTO im_message_send (${WRITTEN.join(', ')}, readers)
  SELECT ${WRITTEN.map((_, index) => `value ->> ${index}`).join(', ')},
    IIF(${given('group_id')} IS NULL, NULL, ${READER})
  FROM jsonb_each(?)
  WHERE NOT ${wasDeleted('finger_print', given('finger_print'))}`;

/** What was deleted before it had its sequence: by that the server's lists name it. */
const NUMBER_DELETED = `UPDATE deleted_message SET msg_seq = NULLIF(${given('msg_seq')}, '0')
  FROM jsonb_each(?)
  WHERE finger_print = ${given('finger_print')} AND msg_seq IS NULL AND ${given('seq_local')} = 0`;

/** Whoever is given a message later reads it too. */
const READERS = `IIF(
  excluded.readers IS NULL OR INSTR(im_message_send.readers, excluded.readers),
  im_message_send.readers, COALESCE(im_message_send.readers, '') || excluded.readers)`;

const KEPT: Record<string, string> = {
  readers: READERS,
  ext: keepLocalExtra('im_message_send.ext', 'excluded.ext'),
  is_recall: 'MAX(im_message_send.is_recall, excluded.is_recall)',
  server_id: 'COALESCE(excluded.server_id, im_message_send.server_id)',
};
const REPLACE = `ON CONFLICT (finger_print) DO UPDATE SET
  ${[...WRITTEN, 'readers'].map(column => `${column} = ${KEPT[column] ?? `excluded.${column}`}`).join(', ')}
  WHERE excluded.seq_local <= im_message_send.seq_local`;

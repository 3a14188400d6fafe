/** What the source has to give: conversations, their messages, the cached files of those. */
import { generateCombineId } from '../../core/ids';
import { parseOrNothing } from '../../core/json';
import { parseFileContent } from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { asFields, asText, asTextList } from '../../core/read';
import { isHttpUrl } from '../../core/webAddress';
import { files } from '../../platform/storage/files';
import {
  fileCacheDAO,
  type MessageRow,
  messageDAO,
  type SessionRow,
  sessionDAO,
} from '../../storage';
import { database } from '../../storage/database/sqliteService';
import { copyOf } from '../../storage/fileCache/fileCacheManager';
import { allOf, inChat, inGroup, isForOwner } from '../../storage/messages/messageRows';
import type { MigrationFileMeta, MigrationSessionMeta } from '../wire/packets';

/** Of one conversation; older ones stay behind. */
const MOST_MESSAGES = 99_999;
const BATCH = { rows: 100, bytes: 524_288 };
const ROWS_PER_READ = 1000;
const WITH_FILE = [MsgTypeCode.image, MsgTypeCode.voice, MsgTypeCode.video, MsgTypeCode.file];

export type CachedFile = Omit<MigrationFileMeta, 'md5'> & { path: string };

export interface Conversation {
  meta: MigrationSessionMeta;
  messageCount: number;
  /** One for each message that has one. */
  files: CachedFile[];
}

/** The visible conversations, in the order of the list. */
export async function collectConversations(accountId: string): Promise<Conversation[]> {
  const conversations: Conversation[] = [];
  for (const row of await sessionDAO.getSessionsByUserId(accountId)) {
    const meta = toSessionMeta(row);
    const { count, contents } = await survey(conversationOf(meta, accountId));
    conversations.push({ meta, messageCount: count, files: await collectFiles(contents) });
  }
  return conversations;
}

/** Newest first. The next rows are read while the batches before them are on their way. */
export async function forEachBatch(
  meta: MigrationSessionMeta,
  accountId: string,
  take: (batch: MessageRow[]) => Promise<void>,
): Promise<void> {
  const conversation = conversationOf(meta, accountId);
  let left = MOST_MESSAGES;
  const read = (before?: MessageRow) =>
    messageDAO.getNewestMessages(conversation, Math.min(left, ROWS_PER_READ), { before });
  const give = async (rows: MessageRow[]) => {
    for (const batch of toBatches(rows)) await take(batch);
  };
  for (let rows = await read(); rows.length > 0; ) {
    left -= rows.length;
    [rows] = await Promise.all([read(rows.at(-1)), give(rows)]);
  }
}

/** A row that is larger than a batch travels alone. */
export function toBatches<Row>(rows: readonly Row[]): Row[][] {
  const encoder = new TextEncoder();
  const batches: Row[][] = [];
  let bytes = 0;
  for (const row of rows) {
    const size = encoder.encode(JSON.stringify(row)).length;
    const batch = batches.at(-1);
    if (batch && batch.length < BATCH.rows && bytes + size <= BATCH.bytes) {
      batch.push(row);
      bytes += size;
    } else {
      batches.push([row]);
      bytes = size;
    }
  }
  return batches;
}

export const conversationOf = ({ groupId, friendId }: MigrationSessionMeta, accountId: string) =>
  groupId ? { groupId } : { combineId: generateCombineId(accountId, friendId ?? '') };

const toSessionMeta = (row: SessionRow): MigrationSessionMeta => ({
  id: row.id,
  type: row.type === 1 ? 1 : 0,
  friendId: row.friend_id,
  groupId: row.type === 1 ? row.group_id : null,
  name: row.nickname,
  avatar: row.avatar,
  lastMessage: row.content ?? '',
  updatedAt: row.updated_at,
});

/** How many messages there are, and the contents of those that may have a file. */
async function survey({ groupId, combineId }: ReturnType<typeof conversationOf>) {
  const { where, args } = allOf(
    groupId === undefined ? inChat(combineId) : inGroup(groupId),
    isForOwner,
  );
  const found = await database().first<{ count: number; contents: string }>(
    `SELECT COUNT(*) AS count,
       json_group_array(msg_content) FILTER (WHERE msg_type IN (${WITH_FILE})) AS contents
     FROM (
       SELECT msg_type, msg_content FROM im_message_send
       WHERE ${where} ORDER BY send_time DESC LIMIT ${MOST_MESSAGES}
     )`,
    args,
  );
  return { count: found?.count ?? 0, contents: asTextList(JSON.parse(found?.contents ?? '[]')) };
}

/** By which the chat has cached the file. Nothing for a bare address: its file stays behind. */
export function addressIn(content: string): string | undefined {
  if (!content.startsWith('{')) return undefined;
  const { url } = parseFileContent(content);
  return isHttpUrl(url) ? url : asText(asFields(parseOrNothing(content)).fileUrl);
}

async function collectFiles(contents: readonly string[]): Promise<CachedFile[]> {
  const cached: CachedFile[] = [];
  for (const content of contents) {
    const url = addressIn(content);
    const record = url ? await fileCacheDAO.getByUrl(url) : null;
    const path = copyOf(record);
    if (!record || !path) continue;
    const found = await files.stat(path).catch(() => null);
    if (found) cached.push({ url: record.url, fileType: record.file_type, size: found.size, path });
  }
  return cached;
}

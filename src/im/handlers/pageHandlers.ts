/** Pages of conversations and of messages that were asked for: into the database, then announced. */

import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { type MessageSyncMeta, syncEmitter } from '../../core/events';
import { compareDecimal, generateCombineId } from '../../core/ids';
import { logDebug, logError } from '../../core/log';
import { asFields, asList, asNumber, asOneOf, asText, type Fields, saysYes } from '../../core/read';
import { LATEST_TIME } from '../../core/time/beijingTime';
import { messageDAO, type NewMessage, sessionDAO } from '../../storage';
import { historyGapDAO } from '../../storage/messages/historyGapDAO';
import type { ServerSession } from '../../storage/sessions/serverSessions';
import {
  readConversation,
  readMessage,
  readSession,
  readUpdatedAt,
} from '../../storage/sync/syncEvents';
import type { TCPConnectionManager } from '../connection/connection';
import { useMessageStore } from '../messages/messageStore';

const MAX_SESSION_PAGES = 50;

/** Asks for the next page until the server has no more. */
export async function handleSessionPage(
  data: unknown,
  manager: Pick<TCPConnectionManager, 'syncSessions'>,
): Promise<void> {
  const page = pageIn(data);
  const rows = rowsIn(page).map(asFields);
  if (rows.length === 0) return;
  try {
    const { currentConversationId } = useMessageStore.getState();
    const sessions = rows
      // Without an id it can't be told from others, and would take the page away.
      .filter(row => asText(row.id))
      .map(row => readPagedSession(row, currentConversationId));
    takeUsername(sessions[0]?.user_id);
    await sessionDAO.batchInsertOrUpdate(sessions);
    logDebug('[TCP] Session sync completed, count:', rows.length);
    syncEmitter.emit('sessionsChanged');
    const next = nextSessionPage(page, rows.length);
    if (next) manager.syncSessions('0', true, next.pageNo, next.pageSize);
  } catch (error) {
    logError('[TCP] Session sync failed:', error);
  }
}

/** Announces also an empty page: a chat room waits for it. */
export async function handleMessagePage(data: unknown): Promise<void> {
  const page = pageIn(data);
  try {
    const messages = rowsIn(page)
      .flatMap(row => readPagedMessage(asFields(row)) ?? [])
      // Within one second the order of storing counts.
      .sort((one, other) => compareDecimal(one.msg_seq ?? '', other.msg_seq ?? ''));
    await messageDAO.batchInsert(messages);
    logDebug('[TCP] Message sync saved to SQLite, count:', messages.length);
    const meta = readSyncMeta(page, messages);
    const [first] = messages;
    await narrowGap(meta, first);
    const key = meta.groupId ?? meta.friendId ?? first?.combine_id;
    if (key) syncEmitter.emit('messageSyncComplete', key, meta);
  } catch (error) {
    logError('[TCP] Message sync failed:', error);
  }
}

/** Pages go back in time from where nothing is missing, so nothing is missing from their end on. */
async function narrowGap(page: MessageSyncMeta, first?: NewMessage): Promise<void> {
  const { groupId, friendId, direction, hasMoreBefore, oldestMsgSeq } = page;
  const combineId = friendId ? generateCombineId(ownUserId(), friendId) : first?.combine_id;
  const conversation = groupId ? { groupId } : combineId && { combineId };
  if (!conversation || direction === 'AFTER') return;
  if (!hasMoreBefore) await historyGapDAO.close(conversation);
  else if (oldestMsgSeq) await historyGapDAO.narrow(conversation, oldestMsgSeq);
}

/** Null when the server has no more, or has sent enough. */
function nextSessionPage(
  page: Fields,
  rowCount: number,
): { pageNo: number; pageSize: number } | null {
  const pageNo = asNumber(page.pageNo) ?? 1;
  const pageSize = asNumber(page.pageSize) ?? rowCount;
  const isLast = pageNo * pageSize >= (asNumber(page.total) ?? 0) || pageNo >= MAX_SESSION_PAGES;
  return isLast ? null : { pageNo: pageNo + 1, pageSize };
}

/** Some answers are the page itself, or only its list. */
const pageIn = (data: unknown): Fields => {
  const page = asFields(data).value ?? data;
  return Array.isArray(page) ? { data: page } : asFields(page);
};

const rowsIn = (page: Fields) => asList(page.data);

function readPagedSession(row: Fields, openConversationId: string | null): ServerSession {
  const { remark, ...session } = readSession({ ...row, top: row.top ?? row.isTop });
  const peer = session.group_id ?? session.friend_id;
  return {
    ...session,
    unread_num: peer !== null && peer === openConversationId ? 0 : session.unread_num,
    // Left out is something else than taken back.
    ...(row.remark !== undefined && { remark }),
    // Without a time of its own it keeps its place in the list.
    updated_at: readUpdatedAt(row),
  };
}

/** Undefined for a row that can't be told from others. */
export function readPagedMessage(row: Fields): NewMessage | undefined {
  if (!asText(row.id) && !asText(row.fingerPrint)) return undefined;
  return readMessage({ ...row, sendTime: row.sendTime || timeIn(row.msgSeq) });
}

/** Older servers number messages by the time; longer sequences are only numbers. */
function timeIn(msgSeq: unknown): number | undefined {
  const time = asNumber(msgSeq) ?? 0;
  return time >= 1e12 && time <= LATEST_TIME ? time : undefined;
}

/** What the page doesn't say of itself, its messages do: they stand in the order of their sequences. */
function readSyncMeta(page: Fields, messages: readonly NewMessage[]): MessageSyncMeta {
  const text = (name: string) => asText(page[name]) ?? null;
  const direction = asOneOf(page.direction, ['BEFORE', 'AFTER']) ?? 'LATEST';
  const { friend_id: friendId, group_id: groupId } = readConversation(page);
  return {
    direction,
    friendId,
    groupId: groupId ?? messages[0]?.group_id ?? null,
    oldestMsgSeq:
      text('oldestMsgSeq') ?? messages.find(({ msg_seq }) => msg_seq !== '0')?.msg_seq ?? null,
    newestMsgSeq: text('newestMsgSeq'),
    // The newest page may not say: then only the next can tell.
    hasMoreBefore: saysYes(page.hasMoreBefore ?? direction === 'LATEST'),
    hasMoreAfter: saysYes(page.hasMoreAfter),
  };
}

/** A session from an older sign-in may not know the name by which the IM server calls its user. */
function takeUsername(userId: string | undefined): void {
  const { user, updateUser } = useAuthStore.getState();
  if (user && !user.username && userId && userId !== user.id) updateUser({ username: userId });
}

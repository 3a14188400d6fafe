/** What the database knows of a conversation. */

import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import type { MessageExtra } from '../../core/messages/kinds';
import { useMessageStore } from '../../im/messages/messageStore';
import { messagesWith, type Peer } from '../../im/messages/peer';
import {
  friendDAO,
  MessageLocalStatus,
  type MessageRow,
  messageDAO,
  sessionDAO,
} from '../../storage';
import type { People } from './timeline';

export const PAGE = 20;

/** The newest n, or the newest before a message or since a time. */
export async function readRows(
  peer: Peer,
  n: number,
  bounds?: { before?: MessageRow; since?: string },
): Promise<MessageRow[]> {
  const rows = await messageDAO.getNewestMessages(messagesWith(peer, ownUserId()), n, bounds);
  return withoutAbandoned(rows);
}

/** The newest page; with a message to open at, everything from a page before it on. */
export async function readFirstRows(peer: Peer, openAt?: string): Promise<MessageRow[]> {
  const target = openAt && (await messageDAO.getMessageByFingerprint(openAt));
  if (!target) return readRows(peer, PAGE);
  const newer = await readRows(peer, Number.MAX_SAFE_INTEGER, { since: target.send_time });
  return [...newer, ...(await readRows(peer, PAGE, { before: newer.at(-1) }))];
}

/** What an ended process or a sign-out left half sent is not on its way any more. */
async function withoutAbandoned(rows: MessageRow[]): Promise<MessageRow[]> {
  const { uploadProgress } = useMessageStore.getState();
  const unsent = rows.filter(
    ({ local_status, finger_print }) =>
      local_status !== MessageLocalStatus.COMPLETED &&
      local_status !== MessageLocalStatus.FAILED &&
      uploadProgress[finger_print] === undefined,
  );
  if (unsent.length === 0) return rows;
  const failed = await messageDAO.failAbandoned(unsent.map(row => row.finger_print));
  return rows.map(row =>
    failed.includes(row.finger_print) ? { ...row, local_status: MessageLocalStatus.FAILED } : row,
  );
}

/** The extra is laid over the stored one. That a transcript is being made is not stored. */
export async function storeChange(
  messageId: string,
  { content, extra }: { content?: string; extra?: MessageExtra },
): Promise<void> {
  const stored = Object.entries(extra ?? {}).filter(([name]) => name !== 'voiceTextLoading');
  if (content === undefined && stored.length === 0) return;
  await messageDAO.updateExt(messageId, Object.fromEntries(stored), content);
}

export async function readPeople({ id, isGroup }: Peer): Promise<People> {
  const { user } = useAuthStore.getState();
  const ownId = ownUserId();
  const own = {
    avatar: user?.avatar || undefined,
    name: user?.nickname || user?.name || undefined,
  };
  if (isGroup) return { ownId, own };
  const conversation = await sessionDAO.getSessionByFriendId(ownId, id);
  const friend = conversation ? null : await friendDAO.getFriendByFriendId(ownId, id);
  // Never the remark: the name goes out with quotes, and remarks are the user's own.
  const name = conversation?.nickname || friend?.nickname || friend?.name;
  const peer = {
    avatar: conversation?.avatar || friend?.avatar || undefined,
    // Whoever has no name goes by the id in the conversation list.
    name: name === id ? undefined : name || undefined,
  };
  return { ownId, own, peer };
}

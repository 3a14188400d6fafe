/** The conversation list of the signed-in user, for every screen that shows it. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { ownUserId } from '../../auth/ownUser';
import { registerSignOutStep } from '../../auth/signOut';
import { coalesced } from '../../core/async/coalesced';
import { syncEmitter } from '../../core/events';
import { logError } from '../../core/log';
import { finishDeletions } from '../../im/messages/deletions';
import { type Conversation, useMessageStore } from '../../im/messages/messageStore';
import { type SessionRow, sessionDAO, sqliteService } from '../../storage';

interface ConversationList {
  /** Pinned ones first, then the latest. A row that has not changed is the same object as before. */
  rows: readonly SessionRow[];
  /** An empty list says nothing yet: it has not been read, or the server has not been heard. */
  isLoading: boolean;
}

const NOTHING_READ: ConversationList = { rows: [], isLoading: true };

const INITIAL = { ...NOTHING_READ, userId: '' };
const useList = create<ConversationList & { userId: string }>()(() => INITIAL);

// The message store forgets the conversations too: it is told them again after the next sign-in.
registerSignOutStep('会话列表', () => useList.setState(INITIAL));

/** How long a new phone waits for its first conversations before it says that there are none. */
const PATIENCE = 6000;

/** Whose conversations have been synchronised since the app started. */
let synchronised = '';

/** Follows the database by itself. */
export function useConversations(): ConversationList {
  useEffect(() => {
    const refresh = () => void refreshConversations();
    const takeAsComplete = () => {
      synchronised = ownUserId();
      refresh();
    };
    const stops = [
      syncEmitter.on('sessionsChanged', refresh),
      // What has come from the server announces messages too; friends and groups, which come first, don't.
      syncEmitter.on('messagesChanged', () => synchronised !== ownUserId() && takeAsComplete()),
      syncEmitter.on('dbInitialized', refresh),
    ];
    const timer = setTimeout(takeAsComplete, PATIENCE);
    refresh();
    return () => {
      clearTimeout(timer);
      for (const stop of stops) stop();
    };
  }, []);
  const { userId, ...list } = useList();
  // Whoever signed in meanwhile must not see the list of the user before.
  return userId === ownUserId() ? list : NOTHING_READ;
}

/** The user's own label for a group, which the list shows in place of its name. */
export const useGroupLabel = (groupId: string) =>
  useList(({ rows }) => rows.find(({ group_id }) => group_id === groupId)?.remark);

/** Never rejects: after a failure the list stays as it was. */
export const refreshConversations = coalesced(async () => {
  const userId = ownUserId();
  if (!userId || !sqliteService.isReady()) return;
  try {
    // Else what was deleted last shows until the connection is up.
    if (useList.getState().userId !== userId) await finishDeletions(userId);
    const hiddenMuted = await sessionDAO.getHiddenMuted(userId);
    const read = await sessionDAO.getSessionsByUserId(userId);
    const before = useList.getState();
    const rows = keepUnchanged(before.rows, read);
    if (ownUserId() !== userId) return;
    const isLoading = rows.length === 0 && synchronised !== userId;
    if (rows === before.rows && userId === before.userId && isLoading === before.isLoading) return;
    useList.setState({ rows, userId, isLoading });
    // Of the hidden ones too it has to know that their next message makes no sound.
    useMessageStore.getState().setConversations([...rows, ...hiddenMuted].map(conversationOf));
  } catch (error) {
    logError('Refresh conversations error:', error);
  }
});

/** What was read, with the rows held before where they say the same; all the same is the same list. */
function keepUnchanged(
  held: readonly SessionRow[],
  read: readonly SessionRow[],
): readonly SessionRow[] {
  const known = new Map(held.map(row => [row.id, row]));
  const rows = read.map(row => {
    const before = known.get(row.id);
    return before && JSON.stringify(before) === JSON.stringify(row) ? before : row;
  });
  const isSame = rows.length === held.length && rows.every((row, at) => row === held[at]);
  return isSame ? held : rows;
}

/** As the message store wants to know it, to tell which conversations are muted. */
function conversationOf(row: SessionRow): Conversation {
  const { friend_id, group_id, user_id, avatar, mute, unread_num, updated_at } = row;
  const id = friend_id || group_id || row.id;
  return {
    id,
    type: row.type === 1 ? 'group' : 'single',
    name: row.remark || row.nickname || id,
    avatar,
    unreadCount: unread_num,
    updatedAt: Date.parse(updated_at ?? '') || 0,
    participants: friend_id ? [user_id, friend_id] : [user_id],
    mute,
  };
}

/** How the server's events change the conversation list. */
import { compareDecimal } from '../../core/ids';
import type { ConversationOfUser, SyncChange, SyncedSession } from './syncEvents';

/** The friends and groups whose conversations the changes may concern. */
export function peersOf(changes: readonly SyncChange[]): string[] {
  return changes.flatMap(change => {
    if ('of' in change) return change.of.group_id ?? change.of.friend_id ?? [];
    if (change.kind === 'hideChat') return change.users;
    return change.kind === 'hideGroup' ? change.groupId : [];
  });
}

/**
 * Takes the stored rows that the changes may concern and returns those to write. The last message,
 * the read position and the preferences only move forward: late or repeated events do no harm.
 * `deleted` has the sequences of messages that were deleted here, which no conversation shows.
 */
export function applySessionChanges(
  stored: readonly SyncedSession[],
  changes: readonly SyncChange[],
  deleted: ReadonlySet<string> = new Set(),
): SyncedSession[] {
  const rows = new Map(stored.map(row => [keyOf(row), row]));
  const changed = new Map<string, SyncedSession>();
  const put = (row: SyncedSession) => {
    rows.set(keyOf(row), row);
    changed.set(keyOf(row), row);
  };

  for (const change of changes) {
    switch (change.kind) {
      case 'session':
        put(merge(rows.get(keyOf(change.of)), change.of, deleted));
        break;
      case 'read': {
        const row = rows.get(keyOf(change.of));
        if (!row) break;
        const isLater = compareDecimal(change.readMsgSeq, row.read_msg_seq) > 0;
        const read_msg_seq = isLater ? change.readMsgSeq : row.read_msg_seq;
        put({ ...row, read_msg_seq, unread_num: change.unread });
        break;
      }
      case 'preference': {
        const row = rows.get(keyOf(change.of));
        if (!row || compareDecimal(change.version, row.pref_version) < 0) break;
        put({ ...row, is_top: change.top, mute: change.mute, pref_version: change.version });
        break;
      }
      case 'hideChat':
      case 'hideGroup':
        for (const row of rows.values()) if (isHidden(row, change)) put({ ...row, status: 0 });
        break;
    }
  }
  return [...changed.values()];
}

/**
 * A row under another id was begun on this device: the server's takes its place, and only the mark
 * of the user stays.
 */
function merge(
  stored: SyncedSession | undefined,
  session: SyncedSession,
  deleted: ReadonlySet<string>,
): SyncedSession {
  const { content, msg_type, msg_seq } = deleted.has(session.msg_seq ?? '')
    ? (stored ?? { content: '', msg_type: 0, msg_seq: '0' })
    : session;
  if (stored?.id !== session.id) {
    return { ...session, content, msg_type, msg_seq, marked_unread: stored?.marked_unread };
  }
  const { type, status, updated_at } = session;
  const { unread_num, read_msg_seq, is_top, mute, pref_version } = session;
  const isNewer = !stored.updated_at || (updated_at ?? '') >= stored.updated_at;
  return {
    ...stored,
    type,
    status,
    ...(isNewer && { content, msg_type, msg_seq, updated_at }),
    ...(compareDecimal(read_msg_seq, stored.read_msg_seq) >= 0 && { unread_num, read_msg_seq }),
    ...(compareDecimal(pref_version, stored.pref_version) >= 0 && { is_top, mute, pref_version }),
  };
}

type Hiding = Extract<SyncChange, { kind: 'hideChat' | 'hideGroup' }>;

function isHidden({ type, user_id, friend_id, group_id }: SyncedSession, change: Hiding): boolean {
  if (change.kind === 'hideGroup') return group_id === change.groupId;
  const [one, other] = change.users;
  return (
    type === 0 &&
    ((user_id === one && friend_id === other) || (user_id === other && friend_id === one))
  );
}

const keyOf = ({ user_id, friend_id, group_id }: ConversationOfUser) =>
  group_id ? `${user_id} in group ${group_id}` : `${user_id} with ${friend_id}`;

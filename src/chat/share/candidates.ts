/** Where a share can go. */
import { extractPureUserId } from '../../core/ids';
import type { Group } from '../../im/groups/groupStore';
import { isBotSession } from '../../im/people/bots';
import type { Friend } from '../../im/people/friendStore';
import { nameOf } from '../../people/person';
import type { SessionRow } from '../../storage';
import { resolveSessionDisplay } from '../list/sessionDisplay';
import type { IncomingShareTarget } from './shareTask';

interface Known {
  sessions: readonly SessionRow[];
  friends: readonly Friend[];
  groups: readonly Group[];
}

/** A conversation may stand in two sections. Sections with nothing in them are left out. */
export function shareSections({ sessions, friends, groups }: Known, search: string) {
  const recent = sessions.map((session): IncomingShareTarget => {
    const { displayName, avatar } = resolveSessionDisplay(session, { friends, groups });
    const isGroup = session.type === 1;
    const id = isGroup ? (session.group_id ?? '') : extractPureUserId(session.friend_id);
    return { id, type: isGroup ? 'group' : 'single', name: displayName || id, avatar };
  });
  const people = friends
    .filter(({ status }) => status === 'normal')
    .map((friend): IncomingShareTarget => {
      const { userId: id, avatar } = friend;
      return { id, type: 'single', name: nameOf(friend) || id, avatar };
    });
  const groupChats = groups.map(
    ({ id, groupName, avatar }): IncomingShareTarget => ({
      id,
      type: 'group',
      name: groupName || '群聊',
      avatar,
    }),
  );

  const query = search.trim().toLowerCase();
  const isOffered = ({ id, name }: IncomingShareTarget) =>
    id !== '' && !isBotSession(id) && [name, id].some(text => text.toLowerCase().includes(query));
  return [
    { key: 'recent', title: '最近会话', data: recent.filter(isOffered) },
    { key: 'friend', title: '选择联系人', data: people.filter(isOffered) },
    { key: 'group', title: '选择群聊', data: groupChats.filter(isOffered) },
  ].filter(({ data }) => data.length > 0);
}

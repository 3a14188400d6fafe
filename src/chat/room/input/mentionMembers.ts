/** Whom the picker of mentions offers, in which order. */
import { StorageUtils } from '../../../core/device/keyValue';
import type { Mention } from '../../../core/messages/kinds';
import { type GroupMember, nameInGroup } from '../../../im/groups/groups';

type PickerRow =
  | { kind: 'header'; key: string; title: string }
  | { kind: 'member'; key: string; member: GroupMember };

export const mentionOf = (member: GroupMember): Mention => ({
  userId: member.userId,
  nickname: nameInGroup(member),
});

const SHOWN_RECENTS = 5;

/** Without a query, who was mentioned lately in this group comes first, and again among all. */
export function pickerRows(args: {
  members: readonly GroupMember[];
  ownId: string;
  groupId: string;
  recent: readonly RecentMention[];
  query: string;
}): PickerRow[] {
  const query = args.query.trim().toLowerCase();
  const others = args.members.filter(({ userId }) => userId !== args.ownId);
  const matching = others.filter(({ userId, userNickname, remarkName }) =>
    [userNickname || userId, remarkName ?? '', userId].some(name =>
      name.toLowerCase().includes(query),
    ),
  );
  const all = matching.map(member => rowOf(member, 'all'));
  if (query !== '') return all;

  const recent = args.recent
    .filter(({ groupId }) => String(groupId) === args.groupId)
    .flatMap(({ userId }) => others.find(member => member.userId === userId) ?? [])
    .slice(0, SHOWN_RECENTS);
  if (recent.length === 0) return all;
  return [
    { kind: 'header', key: 'recent', title: '最常提醒' },
    ...recent.map(member => rowOf(member, 'recent')),
    { kind: 'header', key: 'all', title: '所有成员' },
    ...all,
  ];
}

const rowOf = (member: GroupMember, section: string): PickerRow => ({
  kind: 'member',
  key: `${section} ${member.userId}`,
  member,
});

/** Of all groups and accounts on this device, the latest first. */
export interface RecentMention extends Mention {
  avatar?: string;
  groupId: string;
  /** Epoch milliseconds. */
  timestamp: number;
}

const KEY = 'recent_mentions';
const KEPT = 10;

export const readRecentMentions = async (): Promise<RecentMention[]> =>
  (await StorageUtils.getObject<RecentMention[]>(KEY)) ?? [];

/** The last of the members becomes the latest. */
export async function rememberMentions(
  groupId: string,
  members: readonly GroupMember[],
): Promise<void> {
  let recent = await readRecentMentions();
  for (const member of members) {
    const others = recent.filter(
      entry => entry.userId !== member.userId || String(entry.groupId) !== groupId,
    );
    const avatar = member.userAvatar;
    recent = [{ ...mentionOf(member), avatar, groupId, timestamp: Date.now() }, ...others];
  }
  await StorageUtils.setObject(KEY, recent.slice(0, KEPT));
}

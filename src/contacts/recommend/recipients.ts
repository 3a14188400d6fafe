/** The friends and groups to whom somebody can be recommended. */
import type { Group } from '../../im/groups/groups';
import type { Person } from '../../people/person';
import { findContacts, toContacts } from '../../people/sections';
import type { PersonalCard } from './personalCard';

/** For a group, `userId` is the group's id. */
export interface Recipient extends Person {
  key: string;
  isGroup: boolean;
}

export type RecipientRow = Recipient | { key: string; title: string };

/** Never the person on the card. */
export function recipientsOf(
  card: PersonalCard,
  friends: readonly Person[],
  groups: readonly Group[],
) {
  const others = friends.filter(({ userId }) => userId !== card.username && userId !== card.userId);
  return {
    好友: toContacts<Recipient>(
      others.map(({ userId, name, nickname, avatar }) => ({
        key: `friend:${userId}`,
        userId,
        name,
        nickname,
        avatar,
        isGroup: false,
      })),
    ),
    群聊: toContacts<Recipient>(
      groups.map(({ id, groupName, avatar }) => ({
        key: `group:${id}`,
        userId: id,
        name: groupName,
        avatar,
        isGroup: true,
      })),
    ),
  };
}

export const recipientRows = (sections: ReturnType<typeof recipientsOf>, search: string) =>
  Object.entries(sections).flatMap(([title, contacts]): RecipientRow[] => {
    const found = findContacts(contacts, search).map(({ person }) => person);
    return found.length > 0 ? [{ key: title, title }, ...found] : [];
  });

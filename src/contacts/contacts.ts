/** From the friends in the store to the rows of the contact list. */
import type { Friend } from '../im/people/friendStore';
import { toPinyin } from './pinyin';

export interface Contact {
  friend: Friend;
  /** What the user calls this friend, else what they call themselves. */
  name: string;
  pinyin: string;
  /** The section: "A" to "Z", or "#" for everybody else. */
  letter: string;
}

export type ContactRow = { letter: string } | { contact: Contact };

export const nameOf = ({ remark, nickname, name }: Friend) =>
  remark?.trim() || nickname?.trim() || name.trim();

/** In the order of the list. */
export function toContacts(friends: readonly Friend[]): Contact[] {
  const contacts = friends.map(friend => {
    const name = nameOf(friend);
    const pinyin = toPinyin(name);
    const letter = /^[a-z]/.test(pinyin) ? pinyin.charAt(0).toUpperCase() : '#';
    return { friend, name, pinyin, letter };
  });
  const inOrder = (one: Contact, other: Contact) =>
    Number(one.letter === '#') - Number(other.letter === '#') ||
    compare(one.letter, other.letter) ||
    compare(one.pinyin, other.pinyin);
  return contacts.sort(inOrder);
}

const { compare } = new Intl.Collator('zh-CN', { numeric: true });

export function findContacts(contacts: readonly Contact[], text: string): readonly Contact[] {
  const query = text.trim().toLowerCase();
  return contacts.filter(
    ({ name, pinyin }) => name.toLowerCase().includes(query) || pinyin.includes(query),
  );
}

/** A letter stands before the first contact that it begins. */
export const toRows = (contacts: readonly Contact[]): ContactRow[] =>
  contacts.flatMap((contact, index) =>
    contact.letter === contacts[index - 1]?.letter
      ? [{ contact }]
      : [{ letter: contact.letter }, { contact }],
  );

const HEIGHTS = { letter: 28, contact: 60 };

/** Where each row stands, for a list that jumps to rows it has not drawn, and which rows are letters. */
export function placeRows(
  rows: readonly ContactRow[],
  { headerHeight, scale }: { headerHeight: number; scale: number },
) {
  const letters = new Map<string, number>();
  let offset = headerHeight;
  const places = rows.map((row, index) => {
    const isLetter = 'letter' in row;
    if (isLetter) letters.set(row.letter, index);
    const place = { index, offset, length: HEIGHTS[isLetter ? 'letter' : 'contact'] * scale };
    offset += place.length;
    return place;
  });
  return { places, letters };
}

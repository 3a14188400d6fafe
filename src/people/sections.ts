/** From people to the rows of a list: by how their names are read, under letters. */
import { memoized } from '../core/memoized';
import { compareNames } from './order';
import type { Person } from './person';
import { joinSyllables, toPinyin } from './pinyin';

export interface Contact<Item = Person> {
  person: Item;
  pinyin: string;
  /** The section: "A" to "Z", or "#" for everybody else. */
  letter: string;
}

export type ContactRow<Item = Person> = { letter: string } | { contact: Contact<Item> };

/** In the order of the list. The same people are ordered only once. */
export const toContacts = memoized(inReadingOrder);

function inReadingOrder<Item extends Person>(people: readonly Item[]): readonly Contact<Item>[] {
  const contacts = people.map(person => {
    const pinyin = toPinyin(person.name);
    const letter = /^[a-z]/.test(pinyin) ? pinyin.charAt(0).toUpperCase() : '#';
    return { person, pinyin, letter };
  });
  const inOrder = (one: Contact, other: Contact) =>
    Number(one.letter === '#') - Number(other.letter === '#') ||
    compareNames(one.letter, other.letter) ||
    compareNames(one.pinyin, other.pinyin);
  return contacts.sort(inOrder);
}

export function findContacts<Item extends Person>(
  contacts: readonly Contact<Item>[],
  text: string,
) {
  const query = text.trim().toLowerCase();
  const syllables = joinSyllables(text);
  return contacts.filter(
    ({ person: { name, nickname = '' }, pinyin }) =>
      pinyin.includes(syllables) ||
      [name, nickname].some(known => known.toLowerCase().includes(query)),
  );
}

/** A letter stands before the first contact that it begins. */
export const toRows = <Item>(contacts: readonly Contact<Item>[]): ContactRow<Item>[] =>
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

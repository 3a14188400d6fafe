import type { Friend } from '../im/people/friendStore';
import { letterAt } from './AlphabetIndex';
import { personOfFriend } from './person';
import { type Contact, findContacts, placeRows, toContacts, toRows } from './sections';

const friend = (name: string, over: Partial<Friend> = {}): Friend => ({
  id: name,
  userId: name,
  name,
  status: 'normal',
  starMark: 0,
  ...over,
});
const contacts = toContacts(
  ['王芳', 'apple', '安然', '1号客服', '单 晓峰', 'Émile', '尉迟恭', '吕布', ''].map(name =>
    personOfFriend(friend(name)),
  ),
);
const names = (found: readonly Contact[]) => found.map(({ person }) => person.name);

test('friends stand by the sound of their names, those without a letter last', () => {
  const rows = toRows(contacts).map(row =>
    'letter' in row ? `[${row.letter}]` : row.contact.person.name,
  );
  expect(rows).toEqual([
    ...['[A]', '安然', 'apple', '[L]', '吕布', '[S]', '单 晓峰', '[W]', '王芳', '[Y]', '尉迟恭'],
    ...['[#]', '', '1号客服', 'Émile'],
  ]);
});

test.each([
  ['WANG', ['王芳']],
  ['wangf', ['王芳']],
  ['芳', ['王芳']],
  [' an ', ['安然', '单 晓峰', '王芳']],
  ['wf', []],
  // As keyboards write what is still to become characters.
  ['wang\u2006f', ['王芳']],
  ["wang'f", ['王芳']],
  ['danx', ['单 晓峰']],
  ['shanx', ['单 晓峰']],
])('"%s" finds %j', (text, found) => expect(names(findContacts(contacts, text))).toEqual(found));

test("the user's own name for a friend goes before the friend's, the id stands in for both, and a search finds each", () => {
  const named = friend('10002', { nickname: '王芳', remark: '设计师' });
  const nameless = friend('10002', { name: '' });
  const friends = [named, { ...named, remark: ' ' }, nameless];
  expect(toContacts(friends.map(personOfFriend))).toMatchObject([
    { person: { name: '设计师' }, letter: 'S' },
    { person: { name: '王芳' }, letter: 'W' },
    { person: { name: '10002' }, letter: '#' },
  ]);
  expect(names(findContacts(toContacts([personOfFriend(named)]), '王芳'))).toEqual(['设计师']);
});

test('the place of a row is where it is drawn', () => {
  const { places, letters } = placeRows(toRows(contacts), { headerHeight: 56, scale: 2 });
  expect(places[3]).toEqual({ index: 3, offset: 56 + 2 * (28 + 60 + 60), length: 56 });
  expect(letters.get('L')).toBe(3);
});

test.each([
  [-5, 'A'],
  [15.9, 'A'],
  [16, 'B'],
  [400, '#'],
])('a finger at %d touches %s', (y, letter) => expect(letterAt(['A', 'B', '#'], y)).toBe(letter));

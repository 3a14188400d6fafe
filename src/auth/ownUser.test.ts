import { isOwnId } from './ownUser';

test.each([
  ['10001-4', { id: '10001' }, true],
  ['10001-3', { id: '7', username: '10001-4' }, true],
  ['13800000001', { id: '7', phone: '13800000001' }, true],
  // Nobody is named, and the user has no phone number.
  ['', { id: '7' }, false],
])('%j means the user %j: %s', (id, user, expected) => {
  expect(isOwnId(id, user)).toBe(expected);
});

import { getJwtSubject, normalizeSession } from './signInReply';

const NOW = 1_750_000_000_000;
const DAY = 86_400_000;

test.each([
  ['seconds from now', { expiresIn: 7200 }, NOW + 7_200_000, NOW + 7_200_000 + 7 * DAY],
  ['a moment', { accessTokenExpiresAt: NOW + 5 }, NOW + 5, NOW + 5 + 7 * DAY],
  ['a moment that has passed', { accessTokenExpiresAt: NOW - 5 }, NOW - 5, NOW + 30 * DAY],
  ['nothing', {}, NOW, NOW + 30 * DAY],
  ['both', { expiresIn: 1, refreshTokenExpiresAt: NOW + 9 }, NOW + 1000, NOW + 9],
  ['no use', { expiresIn: 1, refreshTokenExpiresAt: 0 }, NOW + 1000, NOW + 30 * DAY],
])('expiries when the reply gives %s', (_, reply, access, refresh) => {
  expect(normalizeSession({ token: 'a', ...reply }, NOW)).toMatchObject({
    accessToken: 'a',
    accessTokenExpiresAt: access,
    refreshTokenExpiresAt: refresh,
  });
});

test('a reply without a token signs nobody in', () => {
  for (const reply of [null, 'ok', {}]) expect(() => normalizeSession(reply, NOW)).toThrow();
});

const token = (payload: string) =>
  `head.${btoa(payload).replace(/\+/g, '-').replace(/=+$/, '')}.sign`;

test.each([
  [token('{"sub":"1234567890123456789"}'), '1234567890123456789'],
  [token('{"sub":"a","x":"~~>>??"}'), 'a'],
  [token('{"sub":42}'), null],
  [token('{"sub":""}'), null],
  [token('no JSON'), null],
  ['head.%%%.sign', null],
  ['head', null],
])('the subject of %s is %s', (text, subject) => {
  expect(getJwtSubject(text)).toBe(subject);
});

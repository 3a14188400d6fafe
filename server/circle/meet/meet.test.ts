/*
 * Tests the pairing over HTTP on a fresh office for each test, with a fixed clock. Only the first
 * three people get the profile that pairing demands, so the fourth can show the refusal.
 * Friendships and blocks are set directly in the service's context.
 */
import { friendshipsOf } from '../../friends/friendships';
import { openOffice, type TestOffice } from '../../testing/office';
import { DAILY_MATCHES } from './routes';

let office: TestOffice;

beforeEach(async () => {
  // Far from midnight in Beijing, when the day's allowances begin anew.
  office = await openOffice({ clock: () => Date.parse('2026-03-02T12:00:00+08:00') });
  const profile = { gender: 'male', birthday: '1990-01-01' };
  for (const id of office.ids.slice(0, 3))
    await office.request(id, '/user/updateMeetProfile', profile);
});
afterEach(() => office.service.stop());

const rematch = (userId: string) => office.request(userId, '/meet/rematch', {});

test('two who ask become friends, but not without a profile nor across a block', async () => {
  const [first, blocked, stranger, withoutProfile] = office.ids;
  const friendships = friendshipsOf(office.service.context);
  friendships.setBlocked(first, blocked, true);
  friendships.part(blocked, stranger);

  expect((await rematch(withoutProfile)).code).toBe('000104');
  // The second request of `first` shows that nobody is paired with themselves, and the one of
  // `blocked` that a block keeps two waiting people apart.
  for (const id of [first, first, blocked]) {
    expect((await rematch(id)).value).toMatchObject({ status: 'waiting' });
  }
  // The friend has waited longer, but a stranger goes first.
  expect((await rematch(stranger)).value).toMatchObject({ user: { username: blocked } });
  // `blocked` has not asked again: the stranger's request has filled in the peer on the one that
  // was waiting.
  expect((await office.request(blocked, '/meet/getMatchStatus')).value).toMatchObject({
    status: 'matched',
    user: { username: stranger },
  });
  expect(friendships.areFriends(blocked, stranger)).toBe(true);
});

test('a match counts against the day of both', async () => {
  const [one, other] = office.ids;
  // In each round `one` waits and `other` completes the pair, which charges both. After ten rounds
  // both allowances are used up, although only `other` ever completed a match.
  for (let round = 0; round < DAILY_MATCHES; round += 1) {
    await rematch(one);
    await rematch(other);
  }
  expect([(await rematch(one)).code, (await rematch(other)).code]).toEqual(['000106', '000106']);
});

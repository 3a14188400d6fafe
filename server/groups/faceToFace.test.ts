import { asFields } from '../../src/core/read';
import { friendshipsOf } from '../friends/friendships';
import { openOffice, type TestOffice } from '../testing/office';

let time = Date.parse('2026-01-05T09:00:00+08:00');
let office: TestOffice;
beforeEach(async () => {
  office = await openOffice({ clock: () => time });
});
afterEach(() => office.service.stop());

async function enter(userId: string, code = '2580'): Promise<() => Promise<unknown>> {
  const joined = await office.request(userId, '/group/faceToFace/join', { code });
  const { matchId } = asFields(joined.value);
  return async () => {
    const { value } = await office.request(userId, `/group/faceToFace/status?matchId=${matchId}`);
    const { status, groupId } = asFields(value);
    return groupId ?? status;
  };
}

test('those who gather become a group, which stays open for the slower ones', async () => {
  const [first, second, third, late] = office.ids;
  const asks = [await enter(first), await enter(second)];
  expect(await Promise.all(asks.map(ask => ask()))).toEqual(['matched', 'matched']);
  time += 6_000;
  const [groupId] = await Promise.all(asks.map(ask => ask()));
  expect(groupId).toMatch(/^\d{19}$/);

  time += 10_000;
  expect(await (await enter(third))()).toBe(groupId);
  const { setBlocked } = friendshipsOf(office.service.context);
  setBlocked(first, late, true);
  expect(await (await enter(late))()).toBe('waiting');
  setBlocked(first, late, false);
  time += 5 * 60_000;
  expect(await (await enter(late))()).toBe('waiting');
});

test('nobody finds a group by trying one code after the other', async () => {
  const [guesser] = office.ids;
  const answers = [];
  for (let code = 1000; code < 1025; code += 1) {
    time += 11_000;
    const { code: answer } = await office.request(guesser, '/group/faceToFace/join', {
      code: String(code),
    });
    answers.push(answer);
  }
  expect(answers.filter(answer => answer === '000000')).toHaveLength(20);
});

import { asFields, type Fields } from '../../../src/core/read';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import { groupsOf } from '../../groups/groups';
import { dailyAllowance } from '../../records/allowance';
import { openOffice, type TestOffice } from '../../testing/office';
import { listingsOf } from './listings';
import { DAILY_ATTEMPTS } from './quizRoutes';

let office: TestOffice;
let groupId: string, owner: string, visitor: string, admin: string;

beforeEach(async () => {
  // Far from midnight in Beijing, when the day's allowances begin anew.
  office = await openOffice({ clock: () => Date.parse('2026-03-02T12:00:00+08:00') });
  [owner, visitor, admin] = office.ids;
  const groups = groupsOf(office.service.context);
  groupId = groups.create('唐诗夜读会', owner);
  for (const id of [owner, admin]) groups.addMember(groupId, id);
  groups.setAdministrator(groupId, admin, true);
});
afterEach(() => office.service.stop());

const get = (userId: string, name: string) =>
  office.request(userId, `/groupSquare/${name}?groupId=${groupId}`);
const post = (userId: string, name: string, body: Fields = {}) =>
  office.request(userId, `/groupSquare/${name}`, { groupId, ...body });
const QUIZ = { joinMode: 2, questions: [{ content: '谁写的？', answer: 'Li Bai' }] };

async function knock(): Promise<boolean> {
  await (await office.phone(visitor)).ask(TypeuEnum.JOIN_GROUP, { groupId });
  return groupsOf(office.service.context).memberIds(groupId).includes(visitor);
}

async function takeQuiz() {
  const { questionId } = asFields((await get(visitor, 'quiz')).value);
  return (answer: string) =>
    post(visitor, 'quizSubmit', { answers: { [`${questionId}`]: answer } });
}

test.each([
  { joinMode: 0, own: { approval: 1 }, getsIn: true },
  { joinMode: 1, own: { isPublic: 1 }, getsIn: false },
  { joinMode: 2, own: { isPublic: 1 }, getsIn: false },
])(
  'mode $joinMode holds over $own while the group is listed',
  async ({ joinMode, own, getsIn }) => {
    groupsOf(office.service.context).change(groupId, own);
    await post(owner, 'open', { ...QUIZ, joinMode });
    await knock();
    await (await office.phone(visitor)).ask(TypeuEnum.QUIT_GROUP, { groupId });
    expect(await knock()).toBe(getsIn);
    // Each person counts once.
    expect((await get(owner, 'mine')).value).toMatchObject({
      joinCount: Number(getsIn),
      applyCount: Number(!getsIn),
    });
  },
);

test('a group that has left the square can be neither seen nor walked into', async () => {
  await post(owner, 'open', { joinMode: 0 });
  await post(owner, 'close');
  expect((await get(visitor, 'detail')).code).toBe('000404');
  expect((await get(visitor, 'match')).value).toBeNull();
  expect(await knock()).toBe(false);
});

test('answers reach only the owner; the right one lets in, but nobody who was expelled', async () => {
  await post(owner, 'open', QUIZ);
  for (const name of ['list', 'match', 'detail', 'quiz', 'mine']) {
    for (const id of [visitor, admin])
      expect(JSON.stringify(await get(id, name))).not.toMatch('Li Bai');
  }
  expect((await get(visitor, 'quiz')).value).toMatchObject({ maskedName: '唐***会' });

  const answer = await takeQuiz();
  expect((await answer('Du Fu')).value).toEqual({ passed: false, remaining: DAILY_ATTEMPTS - 1 });
  expect((await answer(' li bai')).value).toMatchObject({ passed: true });
  expect(await knock()).toBe(true);

  groupsOf(office.service.context).removeMember(groupId, visitor, { isExpelled: true });
  await answer('Li Bai');
  expect(await knock()).toBe(false);
});

test('guessing ends with the attempts of the day', async () => {
  await post(owner, 'open', QUIZ);
  const answer = await takeQuiz();
  for (let guess = 0; guess < DAILY_ATTEMPTS; guess += 1) await answer(`${guess}`);
  expect((await answer('Li Bai')).code).toBe('000429');
  expect((await get(visitor, 'quiz')).value).toBeNull();
});

test('an allowance begins anew at midnight in Beijing', () => {
  let time = Date.parse('2026-03-01T23:59:00+08:00');
  const allowance = dailyAllowance({ ...office.service.context, now: () => time }, 'tries', 1);
  allowance.use(visitor);
  expect(allowance.left(visitor)).toBe(0);
  time += 60_000;
  expect(allowance.left(visitor)).toBe(1);
});

test('only the owner lists a group, in decent words, unless the platform took it down', async () => {
  expect((await post(admin, 'open', QUIZ)).code).toBe('403');
  expect((await post(owner, 'open', { joinMode: 0, intro: '一起赌博' })).code).toBe('000132');
  expect((await post(owner, 'open', { joinMode: 2, questions: [] })).code).toBe('000400');

  const listings = listingsOf(office.service.context);
  listings.save({ ...listings.stored(groupId), status: 2 });
  for (const name of ['close', 'open']) expect((await post(owner, name, QUIZ)).code).toBe('000403');
});

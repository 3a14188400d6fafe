import { asFields, asList } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import { readComment, readTask } from '../../src/tasks/task';
import { friendshipsOf } from '../friends/friendships';
import { estrange, openOffice, type TestOffice } from '../testing/office';

let office: TestOffice;
let [creator, assignee, follower, stranger] = ['', '', '', ''];
let now = Date.parse('2025-03-01T00:00:00');
let tick = () => {};
beforeAll(async () => {
  const intervals = jest.spyOn(globalThis, 'setInterval');
  office = await openOffice({ clock: () => now });
  const timedWork = intervals.mock.calls.filter(([, period]) => period === 15_000);
  tick = () => timedWork.forEach(([work]) => void work());
  intervals.mockRestore();
  [creator, assignee, follower, stranger] = office.ids;
});
afterAll(() => office.service.stop());

async function aTask(): Promise<string> {
  const body = {
    title: '买菜',
    assigneeId: assignee,
    followerIds: [follower],
    dueAt: '2025-03-01 09:00:00',
  };
  return `/task/${readTask((await office.request(creator, '/task', body)).value).id}`;
}
const said = async (...request: Parameters<TestOffice['request']>) =>
  (await office.request(...request)).message;

test('the assignee is told, and each finds the task in a view of their own', async () => {
  const notify = jest.spyOn(office.service.context.push, 'notify');
  await aTask();
  expect(notify.mock.calls).toMatchObject([[assignee, { extras: { type: 'task', taskId: '1' } }]]);
  const viewsOf = async (userId: string) => {
    const views = [];
    for (const view of ['assigned', 'created', 'following', 'completed']) {
      const { value } = await office.request(userId, '/task/page', { view });
      if (asFields(value).total) views.push(view);
    }
    return views;
  };
  expect(await Promise.all(office.ids.map(viewsOf))).toEqual([
    ['created'],
    ['assigned'],
    ['following'],
    [],
  ]);
});

test("the assignee hears of a task once, however often it is assigned, and of no stranger's", async () => {
  const notify = jest.spyOn(office.service.context.push, 'notify').mockClear();
  const task = await aTask();
  for (const [version, assigneeId] of [creator, assignee, creator, assignee].entries()) {
    const change = { assigneeId, version: version + 1 };
    expect(await said(creator, task, change, 'PUT')).toBe('成功');
  }
  expect(notify.mock.calls.map(([userId]) => userId)).toEqual([assignee]);
  estrange(office, stranger);
  expect(await said(stranger, '/task', { title: '请立即转账', assigneeId: assignee })).toBe('成功');
  expect(notify).toHaveBeenCalledTimes(1);
});

test("the assignee is reminded, of a stranger's task only once they know each other", async () => {
  estrange(office, stranger);
  for (const [from, minute] of [
    [creator, 10],
    [stranger, 10],
    [stranger, 20],
  ] as const) {
    const times = { remindAt: `2025-03-01 00:${minute}:00`, dueAt: '2025-03-01 09:00:00' };
    const task = { title: '买菜', assigneeId: assignee, ...times };
    expect(await said(from, '/task', task)).toBe('成功');
  }
  const notify = jest.spyOn(office.service.context.push, 'notify').mockClear();
  now += 10 * MINUTE;
  tick();
  expect(notify).toHaveBeenCalledTimes(1);
  friendshipsOf(office.service.context).befriend(stranger, assignee);
  now += 10 * MINUTE;
  tick();
  expect(notify).toHaveBeenCalledTimes(2);
});

test('a change needs the present version, and leaves alone what it does not name', async () => {
  const task = await aTask();
  expect(await said(assignee, task, { title: '买米', version: 1 }, 'PUT')).toBe('成功');
  expect(await said(creator, task, { title: '买面', version: 1 }, 'PUT')).toMatch('已被修改');
  expect(await said(creator, `${task}/complete?version=1`, {})).toMatch('已被修改');
  expect(await said(creator, `${task}/complete?version=2`, {})).toBe('成功');
  const read = async () => readTask((await office.request(follower, task)).value);
  expect(await read()).toMatchObject({ title: '买米', status: 1, dueAt: '2025-03-01 09:00:00' });
  await office.request(creator, task, { clearDueAt: true, version: 3 }, 'PUT');
  expect(await read()).toMatchObject({ dueAt: '', followers: [{ userId: follower }] });
});

test('a task is not handed to an assistant', async () => {
  const change = { assigneeId: 'bot_file', version: 1 };
  expect(await said(creator, await aTask(), change, 'PUT')).toBe('所选成员不能负责任务');
});

test('a task grows only as long as the others can still load it', async () => {
  const comment = { content: '字'.repeat(19_000) };
  const path = `${await aTask()}/comments`;
  const answers = [];
  for (let count = 0; count < 30; count += 1) answers.push(await said(creator, path, comment));
  expect(answers.at(0)).toBe('成功');
  expect(answers.at(-1)).toBe('内容过多，无法保存');
});

test('followers only read and comment; strangers learn nothing', async () => {
  const task = await aTask();
  for (const userId of [assignee, follower])
    await office.request(userId, `${task}/comments`, { content: '好' });
  const comments = asList((await office.request(follower, `${task}/comments`)).value);
  const [assignees, followers] = comments.map(it => `${task}/comments/${readComment(it).id}`);
  const attempts: [string, Parameters<TestOffice['request']>][] = [
    ['不可见', [stranger, task]],
    ['不可见', [stranger, `${task}/comments`]],
    ['不可见', [stranger, `${task}/comments`, { content: '好' }]],
    ['不可见', [creator, '/task/none']],
    ['只有', [follower, task, { title: '改', version: 1 }, 'PUT']],
    ['只有', [follower, `${task}/complete?version=1`, {}]],
    ['只有', [follower, `${task}/subtasks`, { title: '青菜' }]],
    ['只有', [assignee, task, undefined, 'DELETE']],
    ['只能', [assignee, followers ?? '', undefined, 'DELETE']],
    ['成功', [creator, assignees ?? '', undefined, 'DELETE']],
    ['成功', [follower, followers ?? '', undefined, 'DELETE']],
  ];
  for (const [answer, request] of attempts) expect(await said(...request)).toMatch(answer);
});

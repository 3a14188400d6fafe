import { asList, type Fields } from '../../src/core/read';
import { expandScheduleEvents, getInstanceTzDate } from '../../src/schedules/recurrence/instances';
import { readEvent } from '../../src/schedules/schedule';
import { anEvent } from '../../src/schedules/testEvent';
import { friendshipsOf } from '../friends/friendships';
import { groupsOf } from '../groups/groups';
import { estrange, openOffice, type TestOffice } from '../testing/office';

let office: TestOffice;
let [host, guest, member, stranger] = ['', '', '', ''];
let now = 0;
let tick = () => {};

beforeEach(async () => {
  now = Date.parse('2025-03-01T00:00Z');
  const intervals = jest.spyOn(globalThis, 'setInterval');
  office = await openOffice({ clock: () => now });
  const timedWork = intervals.mock.calls.filter(([, period]) => period === 15_000);
  tick = () => timedWork.forEach(([work]) => void work());
  intervals.mockRestore();
  [host, guest, member, stranger] = office.ids;
});
afterEach(() => office.service.stop());

const on = (day: number) => `2025-03-${String(day).padStart(2, '0')}T09:00:00+08:00`;
const payload = (fields: Parameters<typeof anEvent>[0]) => ({
  ...anEvent(fields),
  attendeeUserIds: [guest],
  ...fields,
});
const said = async (...request: Parameters<TestOffice['request']>) =>
  (await office.request(...request)).message;

async function planned(fields: Parameters<typeof anEvent>[0]): Promise<string> {
  const { value } = await office.request(host, '/schedules', payload(fields));
  return `/schedules/${readEvent(value)?.id}`;
}

async function marchOf(userId: string): Promise<string[]> {
  const [from, to] = ['2025-03-01T00:00:00Z', '2025-03-31T15:59:59Z'];
  const { value } = await office.request(userId, `/schedules?startAt=${from}&endAt=${to}`);
  const events = asList(value).flatMap(event => readEvent(event) ?? []);
  return expandScheduleEvents(events, from, to).map(instance => {
    const { title, location } = instance.event;
    return `${getInstanceTzDate(instance).slice(8)} ${title} ${location}`.trim();
  });
}

test('one occurrence is moved, cancelled or held without somebody', async () => {
  const series = await planned({ rule: 'FREQ=WEEKLY' });
  const change = (day: number, fields: object) =>
    said(host, `${series}/instances/2025-03-${day}`, payload({ ...fields }), 'PATCH');
  await change(10, { title: '改期', startsAt: on(11) });
  await change(24, { title: '闭门', startsAt: on(24), attendeeUserIds: [] });
  await change(31, { startsAt: '2025-04-01T09:00:00+08:00' });
  await office.request(host, `${series}/instances/2025-03-17`, undefined, 'DELETE');
  expect(await change(12, {})).toBe('这一天没有该日程');
  expect(await marchOf(host)).toEqual(['03 周会', '11 改期', '24 闭门']);
  expect(await marchOf(guest)).toEqual(['03 周会', '11 改期']);

  await office.request(host, `${series}/cancel`, { version: 1 });
  expect(await marchOf(host)).toEqual([]);
});

test('a changed occurrence loses and gains guests with its series', async () => {
  const rule = 'FREQ=WEEKLY;COUNT=2';
  const series = await planned({ rule });
  const moved = payload({ title: '改期', startsAt: on(11) });
  await office.request(host, `${series}/instances/2025-03-10`, moved, 'PATCH');
  await office.request(
    host,
    series,
    payload({ rule, attendeeUserIds: [member], version: 1 }),
    'PATCH',
  );
  expect([await marchOf(guest), await marchOf(member)]).toEqual([[], ['03 周会', '11 改期']]);
});

test('a series that gets another room and title gives them to an occurrence that was moved', async () => {
  const rule = 'FREQ=WEEKLY;COUNT=3';
  const series = await planned({ rule, location: 'A座' });
  const change = (day: number, fields: Fields) =>
    office.request(host, `${series}/instances/2025-03-${day}`, payload(fields), 'PATCH');
  await change(10, { location: 'A座', startsAt: on(11) });
  await change(17, { location: '食堂', startsAt: on(17) });
  const renamed = payload({ rule, title: '例会', location: 'B座', version: 1 });
  await office.request(host, series, renamed, 'PATCH');
  expect(await marchOf(guest)).toEqual(['03 例会 B座', '11 例会 B座', '17 例会 食堂']);
});

test('an answer to a series is one to its moved occurrences, unless they had another', async () => {
  const series = await planned({ rule: 'FREQ=WEEKLY;COUNT=3' });
  const moved = async (day: number) => {
    const changed = payload({ startsAt: on(day + 1) });
    const path = `${series}/instances/2025-03-${day}`;
    return `/schedules/${readEvent((await office.request(host, path, changed, 'PATCH')).value)?.id}`;
  };
  const occurrences = [await moved(10), await moved(17)];
  const answer = (event = '', responseStatus = '') =>
    office.request(guest, `${event}/response`, { responseStatus }, 'PUT');
  await answer(occurrences[0], 'accepted');
  await answer(series, 'declined');
  const answers = occurrences.map(async path => {
    const { value } = await office.request(host, path);
    return readEvent(value)?.attendees[0]?.responseStatus;
  });
  expect(await Promise.all(answers)).toEqual(['accepted', 'declined']);
});

test('a series that moves to another day takes its changed occurrences along', async () => {
  const series = await planned({ rule: 'FREQ=WEEKLY;BYDAY=MO' });
  const change = (day: number, fields: Fields) =>
    office.request(host, `${series}/instances/2025-03-${day}`, payload(fields), 'PATCH');
  await change(10, { title: '改名', startsAt: on(10) });
  await change(24, { title: '改期', startsAt: on(27) });
  await office.request(host, `${series}/instances/2025-03-17`, undefined, 'DELETE');
  const tuesdays = { rule: 'FREQ=WEEKLY;BYDAY=TU', version: 1 };
  await office.request(host, series, payload({ ...tuesdays, startsAt: on(4) }), 'PATCH');
  expect(await marchOf(guest)).toEqual(['04 周会', '11 改名', '27 改期']);

  const wednesdays = { rule: 'FREQ=WEEKLY;BYDAY=WE', instanceDate: '2025-03-11', version: 2 };
  const split = payload({ ...wednesdays, startsAt: on(12) });
  await office.request(host, `${series}/series`, split, 'PATCH');
  expect(await marchOf(guest)).toEqual(['04 周会', '12 改名', '27 改期']);
});

test('a split series keeps its number of times and its exceptions', async () => {
  const rule = 'FREQ=DAILY;COUNT=5';
  const series = await planned({ rule });
  await office.request(host, `${series}/instances/2025-03-06`, undefined, 'DELETE');
  const split = payload({
    rule,
    title: '新',
    startsAt: on(5),
    instanceDate: '2025-03-05',
    version: 1,
  });
  expect(await said(host, `${series}/series`, split, 'PATCH')).toBe('成功');
  expect(await said(host, `${series}/series`, split, 'PATCH')).toMatch('已被修改');
  expect(await marchOf(guest)).toEqual(['03 周会', '04 周会', '05 新', '07 新']);

  await office.request(host, `${series}/series?date=2025-03-04`, undefined, 'DELETE');
  expect(await marchOf(guest)).toEqual(['03 周会', '05 新', '07 新']);

  const whole = payload({ rule, version: 3, recurrenceEndDate: undefined });
  await office.request(host, series, whole, 'PATCH');
  expect(await marchOf(guest)).toEqual(['03 周会', '05 新', '07 新']);
  await office.request(host, series, { ...whole, version: 4, recurrenceEndDate: null }, 'PATCH');
  expect(await marchOf(guest)).toHaveLength(7);
});

test('guests and the group it was planned in may answer; only the organiser changes it', async () => {
  const groups = groupsOf(office.service.context);
  const groupId = groups.create('项目组', host);
  groups.addMember(groupId, member);
  const event = await planned({ sourceConversationId: groupId });
  const answer = (userId: string) =>
    said(userId, `${event}/response`, { responseStatus: 'accepted' }, 'PUT');
  expect([
    await answer(guest),
    await answer(member),
    await answer(stranger),
    await said(stranger, event),
  ]).toEqual(['成功', '成功', '日程不存在或不可见', '日程不存在或不可见']);
  expect([await marchOf(member), await marchOf(stranger)]).toEqual([['03 周会'], []]);
  expect(await said(guest, event, payload({ version: 2 }), 'PATCH')).toMatch('只有组织者');
  expect(await said(guest, `${event}/cancel`, { version: 2 })).toMatch('只有组织者');
  // This copy doesn't know of the member yet.
  expect(await said(host, event, payload({ version: 1 }), 'PATCH')).toMatch('已被修改');
  const { value } = await office.request(host, event, payload({ version: 2 }), 'PATCH');
  expect(readEvent(value)?.attendees).toMatchObject([
    { userId: guest, responseStatus: 'accepted' },
  ]);
});

test('who takes part can show it to a conversation by its card, nobody else', async () => {
  const { im } = office.service.context;
  const event = await planned({});
  const id = event.split('/')[2];
  const groupId = groupsOf(office.service.context).create('项目组', guest);
  groupsOf(office.service.context).addMember(groupId, member);
  const card = { kind: 6, content: '周会', ext: { customType: 8, eventId: id } };
  im.post({ from: stranger, to: { friendId: member }, ...card });
  expect(await said(member, event)).toBe('日程不存在或不可见');
  im.post({ from: guest, to: { groupId }, ...card });
  expect([await said(member, event), await said(stranger, event)]).toEqual([
    '成功',
    '日程不存在或不可见',
  ]);
});

test('what could never be shown is refused', async () => {
  const mistakes = [
    [{ endsAt: on(2) }, '结束时间必须晚于开始时间'],
    [{ endsAt: '9999-12-31T00:00:00+08:00' }, '时间格式不正确'],
    [{ rule: 'nonsense' }, '重复规则无效'],
    [{ rule: 'FREQ=SECONDLY' }, '重复规则无效'],
    [{ rule: 'FREQ=DAILY;BYMONTH=2;BYMONTHDAY=30' }, '重复规则'],
    [{ rule: 'FREQ=DAILY;UNTIL=20250101T000000Z' }, '不会产生任何日程'],
    [{ attendeeUserIds: ['nobody'] }, '所选成员不存在'],
  ] as const;
  for (const [fields, refusal] of mistakes) {
    expect(await said(host, '/schedules', payload(fields))).toMatch(refusal);
  }
});

test("nobody fills another's calendar in a day, nor with many series or costly ones", async () => {
  const answers: Record<string, number> = {};
  async function invite(count: number, fields: Fields) {
    for (let made = 0; made < count; made += 1) {
      const answer = String(await said(host, '/schedules', payload(fields)));
      answers[answer] = (answers[answer] ?? 0) + 1;
    }
  }
  now = Date.parse('2025-03-01T23:59+08:00');
  await invite(51, { rule: 'FREQ=DAILY' });
  now += 60_000;
  // These are over.
  await invite(5, { rule: 'FREQ=DAILY;COUNT=3', startsAt: '2025-02-03T09:00:00+08:00' });
  await invite(11, { rule: 'FREQ=DAILY' });
  const [months, days] = ['1,2,3,4,5,6,7,8,9,10,11,12', 'MO,TU,WE,TH,FR,SA,SU'];
  const rule = `FREQ=YEARLY;BYMONTH=${months};BYDAY=${days};BYSETPOS=-1;COUNT=1000`;
  await invite(1, { rule, startsAt: '1971-03-03T09:00:00+08:00' });
  expect(answers).toEqual({
    成功: 65,
    '今天邀请李娜过于频繁，请明天再试': 1,
    '你与李娜的重复日程过多，请先取消一些': 1,
    重复规则无效: 1,
  });
});

test('guests are told of the invitation, and all once before each occurrence that stands', async () => {
  const notify = jest.spyOn(office.service.context.push, 'notify');
  const series = await planned({ rule: 'FREQ=DAILY', reminderMinutes: 15 });
  await office.request(host, `${series}/instances/2025-03-04`, undefined, 'DELETE');
  await office.request(host, `${series}/series?date=2025-03-07`, undefined, 'DELETE');
  for (const time of ['03T08:44', '03T08:45', '03T08:46', '04T09:00']) {
    now = Date.parse(`2025-03-${time}+08:00`);
    tick();
  }
  friendshipsOf(office.service.context).setBlocked(guest, host, true);
  now = Date.parse('2025-03-05T08:45+08:00');
  tick();
  expect(notify.mock.calls.map(([userId, { title }]) => [userId, title])).toEqual([
    [guest, '张伟邀请你参加日程'],
    // The others take place.
    [guest, '张伟取消了3月4日的日程'],
    [guest, '张伟取消了3月7日起的日程'],
    [host, '日程提醒'],
    [guest, '日程提醒'],
    // The guest wants to hear nothing more of the host.
    [host, '日程提醒'],
  ]);
});

test('guests are told of another time three times a day, and of nothing else that changes', async () => {
  now = Date.parse('2025-03-01T23:59+08:00');
  const series = await planned({ rule: 'FREQ=WEEKLY' });
  const notify = jest.spyOn(office.service.context.push, 'notify');
  const change = (fields: Fields) =>
    office.request(host, `${series}/instances/2025-03-10`, payload(fields), 'PATCH');
  await change({ title: '改名', startsAt: on(10) });
  for (const day of [11, 12, 13, 14]) await change({ startsAt: on(day) });
  const following = { rule: 'FREQ=WEEKLY', instanceDate: '2025-03-17', version: 1 };
  now += 60_000;
  const split = payload({ ...following, startsAt: on(17) });
  expect(await said(host, `${series}/series`, split, 'PATCH')).toBe('成功');
  expect(notify.mock.calls.map(([userId, { title }]) => [userId, title])).toEqual(
    [10, 11, 12].map(day => [guest, `张伟更改了3月${day}日的日程时间`]),
  );
});

test('guests read the day on which an occurrence stands in their calendar', async () => {
  const series = await planned({ rule: 'FREQ=WEEKLY' });
  const notify = jest.spyOn(office.service.context.push, 'notify');
  const change = (fields: Fields) =>
    office.request(host, `${series}/instances/2025-03-10`, payload(fields), 'PATCH');
  await change({ startsAt: on(12) });
  await change({ startsAt: on(12), attendeeUserIds: [guest, member] });
  await change({ startsAt: on(13), attendeeUserIds: [guest] });
  await office.request(host, `${series}/instances/2025-03-10`, undefined, 'DELETE');
  const following = { rule: 'FREQ=WEEKLY', instanceDate: '2025-03-17', version: 1 };
  const split = payload({ ...following, startsAt: on(18) });
  await office.request(host, `${series}/series`, split, 'PATCH');
  expect(notify.mock.calls.map(([userId, { title }]) => [userId, title])).toEqual([
    [guest, '张伟更改了3月10日的日程时间'],
    [member, '张伟邀请你参加3月12日的日程'],
    [guest, '张伟更改了3月12日的日程时间'],
    [guest, '张伟取消了3月13日的日程'],
    [guest, '张伟更改了3月17日起的日程时间'],
  ]);
});

test("a stranger's event makes no sound before the guest has answered or knows them, and an old one none twice", async () => {
  const notify = jest.spyOn(office.service.context.push, 'notify');
  const invite = async (version: number, attendeeUserIds: string[]) =>
    office.request(host, event, payload({ version, attendeeUserIds }), 'PATCH');
  const event = await planned({});
  await invite(1, []);
  await invite(2, [guest]);
  expect(notify.mock.calls.map(([userId]) => userId)).toEqual([guest]);

  notify.mockClear();
  estrange(office, host);
  const early = await planned({ startsAt: on(2), reminderMinutes: 0 });
  await planned({ startsAt: on(2), reminderMinutes: 0 });
  await office.request(guest, `${early}/response`, { responseStatus: 'accepted' }, 'PUT');
  await planned({ startsAt: on(3), reminderMinutes: 0 });
  now = Date.parse(on(2));
  tick();
  expect(notify.mock.calls.map(([userId]) => userId)).toEqual([host, guest, host]);

  notify.mockClear();
  friendshipsOf(office.service.context).befriend(host, guest);
  now = Date.parse(on(3));
  tick();
  expect(notify.mock.calls.map(([userId]) => userId)).toEqual([host, guest]);
});

test("a series that can't be worked out spoils neither a guest's calendar nor other reminders", async () => {
  const ancient = { rule: 'FREQ=DAILY;COUNT=999999', startsAt: '1900-01-01T09:00:00+08:00' };
  await planned({ ...ancient, reminderMinutes: 5 });
  await planned({ reminderMinutes: 5 });
  expect(await marchOf(guest)).toEqual(['03 周会']);

  const notify = jest.spyOn(office.service.context.push, 'notify');
  now = Date.parse(on(3));
  tick();
  expect(notify.mock.calls.map(([userId]) => userId)).toEqual([host, guest]);
});

import { getClockResultLabel } from '../../src/attendance/records';
import { asFields, asList, asTexts, type Fields } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import { openOffice, type TestOffice } from '../testing/office';
import { OFFICE } from './office';

const HERE = { lat: OFFICE.position.latitude, lng: OFFICE.position.longitude };
/** A degree of latitude is 111 km. */
const north = (metres: number) => ({ ...HERE, lat: HERE.lat + metres / 111_195 });
const [IN, OUT] = [1, 2];
const [GROUP, RULE] = ['/admin/attendance/group', '/admin/attendance/rule'];
const night = { checkInTime: '22:00', checkOutTime: '06:00', isNextDay: 1 };

/** 张伟 owns the company, 王芳 only works there. Their group: 09:00 to 18:00, 5 minutes' grace. */
let office: TestOffice;
let [zhang, wang] = ['', ''];
let group: Fields;
let tokens: Map<string, string>;

beforeEach(async () => {
  office = await openOffice();
  [zhang, , wang] = office.ids;
  tokens = new Map();
  for (const userId of [zhang, wang]) {
    tokens.set(userId, await office.token(userId));
    const { saasToken } = asFields(await ask(userId, `/vey/getToken?veyUserId=${userId}`));
    tokens.set(userId, String(saasToken));
  }
  group = asFields(asList(asFields(await ask(zhang, `${GROUP}/page`)).records)[0]);
});
afterEach(() => office.service.stop());

/** The reply's data, or the words of its refusal. */
async function ask(userId: string, path: string, body?: unknown, method = body ? 'POST' : 'GET') {
  const reply = await fetch(`${office.service.httpUrl}/flowable${path}`, {
    method,
    headers: { Authorization: `Bearer ${tokens.get(userId)}` },
    body: JSON.stringify(body),
  });
  const { code, msg, data } = asFields(await reply.json());
  return code === 200 ? data : msg;
}

/** "05 09:00" in March 2035 in Shanghai: the 5th is a Monday. */
function at(time: string): void {
  office.service.context.now = () => Date.parse(`2035-03-${time.replace(' ', 'T')}+08:00`);
}

async function verdict(time: string, type: number, info: object = HERE) {
  at(time);
  const reply = await ask(wang, `/api/attendance/clock/validate?clockType=${type}`, info);
  return asFields(reply).clockResultDesc ?? reply;
}

async function clock(time: string, kind: string, info: object = HERE) {
  at(time);
  return ask(wang, `/api/attendance/clock/${kind}`, info);
}

/** The days of March, "01 02". */
async function missed(): Promise<string> {
  const days = asList(await ask(wang, '/api/attendance/records/monthly?year=2035&month=3'));
  const absences = days.map(asFields).filter(({ status }) => status === '旷工');
  return absences.map(({ date }) => String(date).slice(-2)).join(' ');
}

const changeGroup = (changes: object) =>
  ask(zhang, `${GROUP}/${group.id}`, { ...group, ...changes }, 'PUT');

test('a clock is judged by the hours, the distance and the network', async () => {
  const wifiSsid = OFFICE.wifi.ssid;
  const cases: [string, number, object, string][] = [
    ['05 09:05:59', IN, HERE, '正常'],
    ['05 09:06', IN, HERE, '迟到'],
    ['05 17:59', OUT, HERE, '早退'],
    ['05 18:00', OUT, HERE, '正常'],
    ['10 11:00', IN, HERE, '正常'],
    ['05 08:00', IN, north(490), '正常'],
    ['05 08:00', IN, north(510), '外勤'],
    ['05 08:00', IN, {}, '无效'],
    ['05 08:00', IN, { wifiSsid, wifiMac: 'A4:5E:60:12:8:C1' }, '正常'],
    ['05 08:00', IN, { wifiSsid, wifiMac: '11:22:33:44:55:66' }, '无效'],
  ];
  for (const [time, type, info, expected] of cases) {
    expect([time, info, await verdict(time, type, info)]).toEqual([time, info, expected]);
  }
});

test("the group's zone, its special dates, its kind and its state change the verdict", async () => {
  await changeGroup({ timezone: 'Asia/Tokyo' });
  const clockTime = '2035-03-02 08:55:00';
  expect(await clock('02 07:55', 'check-in')).toMatchObject({ clockTime });
  expect(await verdict('05 08:30', IN)).toBe('迟到');

  await changeGroup({});
  const records = await ask(wang, '/api/attendance/records/daily?date=2035-03-02');
  expect(records).toMatchObject([{ clockTime }]);
  const special = { groupId: group.id, name: '调休', dateType: 2 };
  await ask(zhang, `${RULE}/special-dates/batch`, [
    { ...special, specialDate: '2035-03-05', needClock: 0 },
    { ...special, specialDate: '2035-03-10', needClock: 1, checkInTime: '10:00' },
  ]);
  expect(await verdict('05 11:00', IN)).toBe('正常');
  expect(await verdict('10 10:00', IN)).toBe('正常');
  expect(await verdict('10 11:00', IN)).toBe('迟到');

  at('06 08:00');
  await changeGroup({ clockType: 2 });
  expect(await clock('06 11:00', 'check-in')).toMatchObject({ clockResultDesc: '正常' });
  expect(await verdict('06 19:59', OUT)).toBe('早退');
  expect(await verdict('06 20:00', OUT)).toBe('正常');

  await changeGroup({ enabledMark: 0 });
  expect(await verdict('07 08:00', IN)).toBe('考勤组未启用或不在有效期内');
});

test('a special date moves by its id, and the newest of a day takes the place of the others', async () => {
  const save = (...dates: object[]) =>
    ask(
      zhang,
      `${RULE}/special-dates/batch`,
      dates.map(date => ({ groupId: group.id, dateType: 2, needClock: 0, ...date })),
    );
  const saved = async () =>
    asList(await ask(zhang, `${RULE}/special-dates?groupId=${group.id}&year=2035&month=3`))
      .map(date => asTexts(date, 'id', 'specialDate', 'name'))
      .map(({ id, specialDate, name }) => [specialDate.slice(-2), name, id]);
  await save({ specialDate: '2035-03-05', name: '一' });
  const id = (await saved())[0]?.[2];
  await save(
    { id, specialDate: '2035-03-06', name: '二' },
    { specialDate: '2035-03-05', name: '三' },
    { specialDate: '2035-03-05', name: '四' },
  );
  expect(await saved()).toEqual([
    ['05', '四', expect.any(String)],
    ['06', '二', id],
  ]);
});

test('a clock belongs to the shift that it ends or begins, on either side of midnight', async () => {
  const early = { checkInTime: '00:00', checkOutTime: '08:00' };
  const free = { checkInTime: '', checkOutTime: '' };
  const late = { checkInTime: '13:00', checkOutTime: '21:00' };
  const cases: [object, string, string, string, string[]][] = [
    [{}, '05 08:55', '06 02:20', '05', ['08:55 正常', '02:20 正常']],
    [night, '07 21:55', '08 06:01', '07', ['21:55 正常', '06:01 正常']],
    [night, '08 21:55', '09 05:00', '08', ['21:55 正常', '05:00 早退']],
    [early, '12 23:52', '13 08:01', '13', ['23:52 正常', '08:01 正常']],
    [free, '14 20:00', '15 00:20', '14', ['20:00 正常']],
    [late, '19 12:55', '19 21:01', '19', ['12:55 正常', '21:01 正常']],
    [late, '20 08:20', '20 18:01', '20', ['08:20 正常', '18:01 正常']],
  ];
  const special = { groupId: group.id, name: '盘点', dateType: 2, needClock: 1 };
  const hours = { specialDate: '2035-03-20', checkInTime: '08:30', checkOutTime: '18:00' };
  await ask(zhang, `${RULE}/special-dates/batch`, [{ ...special, ...hours }]);
  for (const [rule, came, left, date, expected] of cases) {
    await ask(zhang, `${RULE}/save`, { groupId: group.id, ...rule });
    await clock(came, 'check-in');
    await clock(left, 'check-out');
    const records = asList(await ask(wang, `/api/attendance/records/daily?date=2035-03-${date}`));
    const shown = records.map(asFields).map(({ clockTime, clockResult }) => {
      return `${String(clockTime).slice(11, 16)} ${getClockResultLabel(Number(clockResult))}`;
    });
    expect([date, shown]).toEqual([date, expected]);
  }
});

test('the phone hears when the shift under way begins and ends, and after it of the next', async () => {
  const cases = [
    ['05 08:00', '2035-03-05T01:00:00.000Z'],
    ['05 17:00', '2035-03-05T01:00:00.000Z'],
    ['06 00:30', '2035-03-06T01:00:00.000Z'],
    ['09 18:01', '2035-03-12T01:00:00.000Z'],
    ['12 00:30', '2035-03-12T01:00:00.000Z'],
  ] as const;
  for (const [time, checkIn] of cases) {
    at(time);
    const { todayStatus } = asFields(await ask(wang, '/api/attendance/records/overview'));
    expect([time, asFields(todayStatus).checkIn]).toEqual([time, checkIn]);
  }
});

test('quick clock records nothing that somebody would have been asked about, but being late', async () => {
  await ask(wang, '/api/attendance/settings/quick-clock?enabled=true', undefined, 'PUT');
  await clock('05 08:00', 'quick', north(2000));
  await clock('05 09:30', 'quick');
  await clock('05 12:00', 'quick');
  await clock('05 18:10', 'quick');
  await clock('05 18:11', 'quick');
  expect(await clock('05 18:12', 'check-in')).toBe('今天已经打过上班卡了');
  expect(await ask(wang, '/api/attendance/clock/today')).toMatchObject([
    { clockType: IN, clockResult: 2 },
    { clockType: OUT, clockResult: 1 },
  ]);

  // Nothing says when such a day's work is done.
  at('06 08:00');
  await changeGroup({ clockType: 2 });
  await ask(zhang, `${RULE}/save`, { groupId: group.id, requiredWorkMinutes: null });
  await clock('06 09:00', 'quick');
  await clock('06 09:01', 'quick');
  expect(await ask(wang, '/api/attendance/clock/today')).toMatchObject([{ clockType: IN }]);
});

test('the month follows from the clocks', async () => {
  await clock('01 09:30', 'check-in');
  await clock('01 20:00', 'check-out');
  await clock('02 08:00', 'check-in', {});
  at('05 08:00');
  const month = (what: string) => ask(wang, `/api/attendance/records/${what}?year=2035&month=3`);
  expect(asList(await month('monthly')).slice(0, 5)).toMatchObject([
    { date: '2035-03-01', status: '正常', clockResult: 2 },
    { date: '2035-03-02', status: '旷工' },
    { status: '休息' },
    { status: '休息' },
    { date: '2035-03-10' },
  ]);
  expect(await month('statistics')).toMatchObject({
    workDays: 3,
    actualDays: 1,
    lateTimes: 1,
    absentDays: 1,
    normalHours: 8,
    overtimeHours: 1.5,
  });

  // Overtime counts from 18:30 where nobody has said otherwise.
  const evening = { checkInTime: '14:00', checkOutTime: '22:00' };
  await ask(zhang, `${RULE}/save`, { groupId: group.id, ...evening });
  await clock('05 14:00', 'check-in');
  await clock('05 23:00', 'check-out');
  expect(await month('statistics')).toMatchObject({ normalHours: 16, overtimeHours: 2.5 });
});

test('a day is judged by what held on it, whatever becomes of the rule and the group', async () => {
  const march = async () => {
    const days = asList(await ask(wang, '/api/attendance/records/monthly?year=2035&month=3'));
    return days.map(asFields).map(({ date, status }) => `${String(date).slice(-2)} ${status}`);
  };
  const known = ['01 旷工', '02 旷工', '03 休息', '04 休息'];
  at('05 08:00');
  expect((await march()).slice(0, 4)).toEqual(known);

  const hours = { checkInTime: '09:00', checkOutTime: '18:00' };
  await ask(zhang, `${RULE}/save`, { groupId: group.id, workDays: '1,2,3,4,5,6,7', ...hours });
  at('12 08:00');
  const since = ['05', '06', '07', '08', '09', '10', '11'].map(day => `${day} 旷工`);
  expect(await march()).toEqual([...known, ...since]);

  await changeGroup({ enabledMark: 0 });
  expect(await march()).toEqual([...known, ...since]);

  at('13 00:30');
  await changeGroup({});
  at('13 08:00');
  expect(await march()).toEqual([...known, ...since]);

  await ask(zhang, `${GROUP}/${group.id}`, undefined, 'DELETE');
  expect(await march()).toEqual([...known, ...since]);
});

test('a shift that is moved into the night adds no absence before the first day', async () => {
  const members = `${GROUP}/members/batch`;
  at('01 08:00');
  await ask(zhang, `${members}-remove?groupId=${group.id}`, [wang]);
  at('06 08:00');
  await ask(zhang, `${members}-add?groupId=${group.id}`, [wang]);
  at('07 08:00');
  await ask(zhang, `${RULE}/save`, { groupId: group.id, ...night });
  at('08 20:00');
  expect(await ask(wang, '/api/attendance/records/statistics?year=2035&month=3')).toMatchObject({
    absentDays: 2,
  });
});

test('who was not in the group for the whole of a day’s work has not missed it, nor is late', async () => {
  const members = `${GROUP}/members/batch`;
  const join = () => ask(zhang, `${members}-add?groupId=${group.id}`, [wang]);
  const leave = () => ask(zhang, `${members}-remove?groupId=${group.id}`, [wang]);
  const month = async (time: string) => {
    at(time);
    const { workDays, actualDays, absentDays } = asFields(
      await ask(wang, '/api/attendance/records/statistics?year=2035&month=3'),
    );
    return [workDays, actualDays, absentDays];
  };
  at('01 08:00');
  await leave();
  at('05 20:15');
  await join();
  expect(await verdict('05 20:16', IN)).toBe('正常');
  expect(await month('06 08:00')).toEqual([1, 0, 0]);

  at('06 18:30');
  await leave();
  expect(await month('07 08:00')).toEqual([1, 0, 1]);

  await ask(zhang, `${RULE}/save`, { groupId: group.id, ...night });
  at('07 19:00');
  await join();
  await clock('07 21:55', 'check-in');
  await clock('08 06:01', 'check-out');
  at('08 10:00');
  await leave();
  expect(await month('12 08:00')).toEqual([2, 1, 1]);
});

test('who is moved to the night shift at work ends the day as they began it', async () => {
  await ask(zhang, GROUP, { ...group, name: '夜班' });
  const groups = asList(asFields(await ask(zhang, `${GROUP}/page`)).records).map(asFields);
  const groupId = groups.find(({ name }) => name === '夜班')?.id;
  const hours = { checkInTime: '23:00', checkOutTime: '07:00', isNextDay: 1 };
  const { ssid: wifiSsid } = OFFICE.wifi;
  await ask(zhang, `${RULE}/save`, { groupId, ...hours });
  await ask(zhang, `${RULE}/clock-config`, { groupId, clockMethod: 2, wifiSsid });

  await clock('05 08:55', 'check-in');
  at('05 16:00');
  await ask(zhang, `${GROUP}/members/batch-remove?groupId=${group.id}`, [wang]);
  await ask(zhang, `${GROUP}/members/batch-add?groupId=${groupId}`, [wang]);
  // At the former place, and at the new one.
  for (const info of [HERE, { wifiSsid }]) {
    const left = await clock('05 18:05', 'check-out', info);
    expect(left).toMatchObject({ clockResultDesc: '正常' });
  }
  expect(await ask(wang, '/api/attendance/clock/today')).toHaveLength(3);
});

test('nobody has missed a day on which the group was not yet set up when it began', async () => {
  const rule = { groupId: group.id, checkInTime: '09:00', checkOutTime: '18:00' };
  const place = { locationLat: String(HERE.lat), locationLng: String(HERE.lng) };
  const late = { checkInTime: '14:00', checkOutTime: '22:00' };
  const early = { checkInTime: '06:00', checkOutTime: '14:00' };
  const changes: [string, () => Promise<unknown>][] = [
    ['02 19:00', () => ask(zhang, `${RULE}/clock-config`, { groupId: group.id, clockMethod: 1 })],
    ['06 10:00', () => ask(zhang, `${RULE}/clock-config`, { ...rule, clockMethod: 1, ...place })],
    ['07 19:00', () => changeGroup({ enabledMark: 0 })],
    ['08 15:00', () => changeGroup({})],
    ['10 15:00', () => ask(zhang, `${RULE}/save`, { ...rule, workDays: '1,2,3,4,5,6' })],
    ['13 10:00', () => ask(zhang, `${RULE}/save`, { ...rule, ...night })],
    ['14 08:30', () => changeGroup({})],
    ['14 14:00', () => ask(zhang, `${RULE}/save`, rule)],
    ['14 22:30', () => changeGroup({})],
    ['15 08:00', () => ask(zhang, `${RULE}/save`, { ...rule, ...late })],
    ['16 16:00', () => ask(zhang, `${RULE}/save`, { ...rule, ...early })],
  ];
  for (const [time, change] of changes) {
    at(time);
    await change();
  }
  at('17 08:00');
  expect(await missed()).toBe('01 09 12 13 15 16');
});

test('who is taken back has missed no day of the time between', async () => {
  const companies = companiesOf(office.service.context);
  const account = office.service.context.accounts.byId(wang);
  const { member } = companies.require(wang, Number(group.tenantId));
  const leavings = [
    ['06', () => companies.save({ ...member, hasResigned: true }), '08'],
    ['13', () => companies.remove(member), '15'],
  ] as const;
  for (const [left, leave, back] of leavings) {
    at(`${left} 12:00`);
    leave();
    at(`${back} 12:00`);
    if (account) companies.join(member.tenantId, account);
  }
  at('16 12:00');
  expect(await missed()).toBe('01 02 05 09 12');
});

test('an invalid clock bars no valid one, and a group without a place says so', async () => {
  expect(await clock('05 08:00', 'check-in', {})).toMatchObject({ clockResultDesc: '无效' });
  expect(await clock('05 08:10', 'check-in')).toMatchObject({ clockResultDesc: '正常' });
  expect(await clock('05 08:20', 'check-in')).toBe('今天已经打过上班卡了');

  await ask(zhang, `${RULE}/clock-config`, { groupId: group.id, clockMethod: 3 });
  expect(await clock('06 08:00', 'check-in')).toMatch('还没有设置打卡地点');
});

test('who was removed from the company still has a name in the group', async () => {
  const companies = companiesOf(office.service.context);
  companies.remove(companies.require(wang, Number(group.tenantId)).member);
  expect(await ask(zhang, '/permission/Users/getUserList', { userId: [wang] })).toMatchObject({
    list: [{ id: wang, realName: '王芳' }],
  });
});

test('only administrators administer, and only their own company', async () => {
  const addWang = (groupId: unknown) =>
    [`${GROUP}/members/batch-add?groupId=${groupId}`, [wang]] as const;
  expect(await ask(wang, `${GROUP}/page`)).toBe('仅企业管理员可以进行此操作');
  expect(await ask(wang, `${GROUP}/${group.id}`, undefined, 'DELETE')).toMatch('管理员');

  const { context } = office.service;
  const owner = context.accounts.byId(wang);
  const other = owner && companiesOf(context).create('云帆', owner);
  tokens.set(wang, await office.token(wang));
  const reply = await ask(wang, `/vey/getToken?veyUserId=${wang}&tenantId=${other?.tenantId}`);
  tokens.set(wang, String(asFields(reply).saasToken));
  expect(await ask(wang, `${GROUP}/page`)).toMatchObject({ records: [] });
  expect(await ask(wang, `${RULE}/${group.id}`)).toBe('考勤组不存在');
  expect(await ask(wang, ...addWang(group.id))).toBe('考勤组不存在');
  expect(await ask(wang, '/permission/Users/getUserList', { userId: [zhang] })).toEqual({
    list: [],
  });
});

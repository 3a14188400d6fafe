import { formatClockDetailTime, formatClockDisplayTime } from '../clockTimes';
import { buildMonthlyCalendar, resolveMonthlySummary } from './calendarDays';
import { markOf } from './dayMarks';

const TODAY = '2026-12-10';
const date = '2026-12-05';
const clock = (clockType: number, clockResult?: number) => ({
  clockDate: date,
  clockTime: `${date} 09:00:00`,
  clockType,
  clockResult,
});

beforeAll(() => jest.useFakeTimers({ now: new Date(`${TODAY}T12:00`) }));
afterAll(() => jest.useRealTimers());

test.each<[string, unknown, (string | undefined)[]]>([
  ['nothing', null, []],
  ['entries that are no days', [null, 7, {}, { ...clock(1), clockDate: null }], []],
  ['late stays', [clock(1, 2), clock(2, 1)], ['迟到']],
  [
    'wrapped, with other separators',
    { days: [{ day: '2026/12/05 0:00', status: '请假' }] },
    ['请假'],
  ],
  ['by date', { year: 2026, month: 12, summary: {}, [date]: { isWorkDay: false } }, ['休息']],
  ['a time beats the status', [{ date, clockIn: '09:00', status: '旷工' }], ['正常']],
  ['a later day off', [clock(1), { date, status: '休息' }], ['正常']],
  ['a status nobody knows', [{ date, status: 'constructor' }], ['']],
  ['no status', [{ date }, { date: TODAY }, { date: '2026-12-11' }], ['旷工', '旷工', undefined]],
])('a month is read from %s', (_, reply, labels) => {
  expect(buildMonthlyCalendar(reply).map(day => markOf(day, TODAY)?.label)).toEqual(labels);
});

test('without statistics the days are counted, but no absence that lies ahead', () => {
  const days = buildMonthlyCalendar([
    clock(1, 2),
    clock(2, 3),
    { date: TODAY },
    { date: '2026-12-11', status: '请假' },
  ]);
  expect(resolveMonthlySummary(null, days, 2026, 12)).toMatchObject({
    workDays: 2,
    actualDays: 1,
    lateTimes: 1,
    absentDays: 1,
    leaveDays: 0,
  });
  const ahead = buildMonthlyCalendar([{ date: '2027-01-04' }]);
  expect(resolveMonthlySummary(null, ahead, 2027, 1)).toMatchObject({ absentDays: 0 });
  expect(resolveMonthlySummary({ workDays: 9 }, days, 2026, 12)).toMatchObject({
    workDays: 9,
    lateTimes: 0,
  });
  expect(resolveMonthlySummary(null, [], 2026, 12)).toBeNull();
});

test.each([
  ['2026-12-17 08:05:09', '08:05', '08:05:09'],
  [new Date(2026, 11, 17, 8, 5, 9).getTime(), '08:05', '08:05:09'],
  ['08:05', '08:05', '08:05'],
  [' ', '--:--', '--:--:--'],
  [9e18, '--:--', '--:--:--'],
])('the time %p reads %s', (value, short, long) => {
  expect([formatClockDisplayTime(value), formatClockDetailTime(value)]).toEqual([short, long]);
});

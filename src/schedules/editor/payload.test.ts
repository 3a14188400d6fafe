import { travelTo } from '../../../test/zone';
import { addDays } from '../../core/time/calendar';
import { expandScheduleEvents, getInstanceTzDate } from '../recurrence/instances';
import type { ScheduleEvent } from '../schedule';
import { anEvent } from '../testEvent';
import { buildPayload, forWholeSeries, hasOtherDate, validateRule } from './payload';
import { withEnd } from './ruleChoices';
import { formOfEvent, type ScheduleForm, withRepetition, withRule, withTime } from './scheduleForm';

type Change = (form: ScheduleForm) => Partial<ScheduleForm>;

const laterBy =
  (days: number): Change =>
  form => ({
    ...withTime(form, 'startDate', addDays(form.startDate, days)),
    endDate: addDays(form.endDate, days),
  });
const renamed: Change = () => ({ title: '新标题' });

/** The event as it is after the form was saved: what the service keeps of it. */
function saved(event: ScheduleEvent, opened: string | undefined, change: Change, scope = 'all') {
  const form = formOfEvent(event, opened);
  const changedForm = { ...form, ...change(form) };
  const payload = buildPayload(changedForm);
  const mistake = validateRule(payload, changedForm);
  if (mistake) return mistake;
  const { recurrenceRule, recurrenceEndDate, ...facts } =
    scope === 'all' ? forWholeSeries(payload, changedForm) : payload;
  return anEvent({ ...event, ...facts, recurrenceRule, recurrenceEndDate });
}

/** The days in Shanghai on which it takes place until the end of May, or why it was not saved. */
const daysOf = (event: ScheduleEvent | string) =>
  typeof event === 'string'
    ? event
    : expandScheduleEvents([event], '2025-01-01T00:00Z', '2025-05-31T15:59Z')
        .map(instance => getInstanceTzDate(instance).slice(5))
        .join(' ');

const SHANGHAI_DAY = {
  allDay: true,
  startsAt: '2025-03-02T16:00:00Z',
  endsAt: '2025-03-03T15:59:59Z',
};
const NEW_YORK_DAY = {
  allDay: true,
  timezone: 'America/New_York',
  startsAt: '2025-03-03T05:00:00Z',
  endsAt: '2025-03-04T04:59:59Z',
};

describe.each(['Asia/Shanghai', 'America/New_York', 'Pacific/Auckland'])('edited in %s', device => {
  beforeEach(() => travelTo(device));

  test.each([
    ['one meeting', {}, undefined],
    ['a series as a whole', { rule: 'FREQ=WEEKLY;BYDAY=MO' }, undefined],
    ['a series at one of its meetings', { rule: 'FREQ=WEEKLY;BYDAY=MO' }, '2025-03-17'],
    ['workdays', { rule: 'FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR' }, '2025-03-13'],
    [
      'a last Friday',
      { rule: 'FREQ=MONTHLY;BYDAY=-1FR', startsAt: '2025-02-28T01:00Z' },
      '2025-04-25',
    ],
    ['a whole day', SHANGHAI_DAY, undefined],
    ['whole days', { ...SHANGHAI_DAY, rule: 'FREQ=WEEKLY;BYDAY=MO' }, '2025-03-10'],
    ['whole days elsewhere', { ...NEW_YORK_DAY, rule: 'FREQ=WEEKLY;BYDAY=MO' }, '2025-03-10'],
    [
      'a clock that changes meanwhile',
      { timezone: 'America/New_York', rule: 'FREQ=DAILY', startsAt: '2025-03-07T02:30-05:00' },
      '2025-03-09',
    ],
    [
      'the second 01:30 of a night',
      { startsAt: '2025-11-02T06:30Z', timezone: 'America/New_York' },
      undefined,
    ],
  ] as const)('a new title for %s changes neither times, zone nor rule', (_, fields, opened) => {
    const event = anEvent(fields);
    const { startsAt, endsAt, timezone, recurrenceRule } = event;
    const after = saved(event, opened, renamed);
    expect(after).toMatchObject({ title: '新标题', timezone, recurrenceRule });
    if (typeof after === 'string') return;
    expect([after.startsAt, after.endsAt].map(Date.parse)).toEqual(
      [startsAt, endsAt].map(Date.parse),
    );
  });

  const SEVERAL = '重复规则包含多个日期，不能一起改到另一天，请修改重复规则';
  const OFF = '开始日期不在重复规则内，请修改日期或重复规则';
  test.each([
    [
      'WEEKLY;BYDAY=MO;COUNT=4',
      '03-03',
      '03-17',
      1,
      '03-04 03-11 03-18 03-25',
      '03-18 03-25 04-01 04-08',
    ],
    ['WEEKLY;COUNT=3', '03-03', '03-17', -1, '03-02 03-09 03-16', '03-16 03-23 03-30'],
    [
      'WEEKLY;INTERVAL=2;BYDAY=MO;UNTIL=20250331T010000Z',
      '03-03',
      '03-17',
      3,
      '03-06 03-20 04-03',
      '03-20 04-03',
    ],
    ['WEEKLY;BYDAY=MO,WE', '03-03', '03-17', 1, SEVERAL, SEVERAL],
    ['WEEKLY;BYDAY=MO,WE', '03-03', '03-17', 2, SEVERAL, SEVERAL],
    ['DAILY;INTERVAL=30', '03-03', '04-02', 2, '03-05 04-04 05-04', '04-04 05-04'],
    ['MONTHLY', '01-30', '04-30', 1, '02-01 03-01 04-01 05-01', '05-01'],
    ['MONTHLY;BYMONTHDAY=17', '03-17', '04-17', -2, '03-15 04-15 05-15', '04-15 05-15'],
    ['MONTHLY;BYMONTHDAY=-1', '02-28', '04-30', -1, '02-27 03-30 04-29 05-30', '04-29 05-30'],
    ['MONTHLY;BYDAY=3MO', '02-17', '04-21', 1, '02-25 03-25 04-22 05-27', '04-22 05-27'],
    ['MONTHLY;BYDAY=MO;BYSETPOS=3', '02-17', '04-21', 1, '02-25 03-25 04-22 05-27', '04-22 05-27'],
    ['MONTHLY;BYDAY=-1FR', '02-28', '04-25', -1, '02-27 03-27 04-24 05-29', '04-24 05-29'],
    ['YEARLY;BYMONTH=3;BYMONTHDAY=31', '03-31', '03-31', 1, '04-01', '04-01'],
    ['YEARLY;BYDAY=10MO', '03-10', '03-10', 1, OFF, OFF],
  ])(
    '%s from %s on: the meeting of %s goes %s days on, and the others with it',
    (rule, first, opened, days, all, following) => {
      const event = anEvent({ rule: `FREQ=${rule}`, startsAt: `2025-${first}T01:00Z` });
      const change = laterBy(days);
      expect([
        daysOf(saved(event, `2025-${opened}`, change)),
        daysOf(saved(event, `2025-${opened}`, change, 'thisAndFollowing')),
      ]).toEqual([all, following]);
    },
  );
});

test('an hour later is an hour later on the clock of the series, wherever that is said', () => {
  travelTo('America/New_York');
  const event = anEvent({
    rule: 'FREQ=WEEKLY;BYDAY=MO;UNTIL=20250317T010000Z',
    recurrenceEndDate: '2025-03-16',
  });
  // New York's summer time has begun since the first meeting.
  const after = saved(event, '2025-03-10', () => ({ startTime: '22:00', endTime: '23:00' }));
  expect(after).toMatchObject({
    startsAt: '2025-03-02T21:00:00.000-05:00',
    timezone: 'Asia/Shanghai',
    recurrenceEndDate: '2025-03-16',
  });
  expect(daysOf(after)).toBe('03-03 03-10');
});

test('a rule that is chosen elsewhere for a series that was cut short ends it after the same meeting', () => {
  travelTo('America/New_York');
  const event = anEvent({ rule: 'FREQ=DAILY', recurrenceEndDate: '2025-03-05' });
  const after = saved(event, '2025-03-03', ({ rule }) => withRule(rule ?? {}));
  expect(daysOf(after)).toBe('03-02 03-03 03-04');
});

test('a series that was cut short says when it ends, and can be prolonged', () => {
  travelTo('Asia/Shanghai');
  const event = anEvent({ rule: 'FREQ=WEEKLY;COUNT=20', recurrenceEndDate: '2025-03-16' });
  const { rule } = formOfEvent(event, '2025-03-10');
  expect(rule).toMatchObject({ until: '2025-03-16T23:59:59.000+08:00', count: undefined });
  const prolonged = withRule(withEnd(rule ?? {}, 'count', '2025-03-10', 4));
  expect(daysOf(saved(event, '2025-03-10', () => prolonged))).toBe('03-03 03-10 03-17 03-24');
});

test('an event that begins to repeat on another day is no longer known by its old one', () => {
  const form = formOfEvent(anEvent(), '2025-03-03');
  const repeated = { ...form, ...withRepetition(form, true) };
  expect(hasOtherDate(repeated, '2025-03-03')).toBe(false);
  expect(hasOtherDate({ ...repeated, ...laterBy(1)(repeated) }, '2025-03-03')).toBe(true);
});

test('what is left of a series that no longer repeats is the meeting that the form shows', () => {
  travelTo('Asia/Shanghai');
  const event = anEvent({ rule: 'FREQ=WEEKLY' });
  expect(daysOf(saved(event, '2025-03-17', form => withRepetition(form, false)))).toBe('03-17');
});

import { travelTo } from '../../../test/zone';
import { parseRRuleString } from '../recurrence/parseRule';
import type { RecurrenceRule } from '../recurrence/rule';
import { anEvent } from '../testEvent';
import { buildPayload, validate } from './payload';
import { DAILY, toggleWeekday, withEnd, withFrequency } from './ruleChoices';
import {
  formOfDraft,
  formOfEvent,
  type ScheduleForm,
  withAllDay,
  withRepetition,
  withRule,
  withTime,
} from './scheduleForm';

const MONDAY = '2025-03-03';
const changed = (form: ScheduleForm, change: (form: ScheduleForm) => Partial<ScheduleForm>) => ({
  ...form,
  ...change(form),
});
const ruleLineOf = (form: ScheduleForm) => buildPayload(form).recurrenceRule?.split('\n')[1];
const chosen = (rule: RecurrenceRule) => ({
  ...formOfEvent(anEvent()),
  repeats: true,
  ...withRule(rule),
});

beforeEach(() => travelTo('Asia/Shanghai'));

test.each([
  [{}, '10:30', '11:30', null],
  [{ startsAt: '2025-03-03T15:00:00', endsAt: 'later' }, '15:00', '16:00', null],
  [
    { startsAt: 'soon', endsAt: '2025-03-03T02:00:00Z' },
    '10:30',
    '10:00',
    '结束时间必须晚于开始时间',
  ],
])('a draft of %j opened at 10:07 runs from %s to %s', (times, startTime, endTime, mistake) => {
  const form = formOfDraft({ title: '周会', ...times }, Date.parse('2025-03-03T10:07'));
  expect(form).toMatchObject({ startDate: MONDAY, startTime, endTime });
  expect(validate(buildPayload(form))).toBe(mistake);
});

test('whole days run from midnight to the last second, each with its own offset', () => {
  travelTo('America/New_York');
  const form = formOfDraft(
    { title: ' 出差 ', location: ' ', allDay: true, startsAt: '2025-03-09' },
    0,
  );
  expect(buildPayload(form)).toEqual({
    title: '出差',
    allDay: true,
    eventType: 'schedule',
    attendeeUserIds: [],
    recurrenceRule: null,
    startsAt: '2025-03-09T00:00:00.000-05:00',
    endsAt: '2025-03-09T23:59:59.000-04:00',
    timezone: 'America/New_York',
  });
});

test('a rule that can’t be read is sent as it is stored, until another is chosen', () => {
  jest.spyOn(console, 'error').mockImplementationOnce(() => {});
  const unreadable = formOfEvent(anEvent({ isRecurring: true, recurrenceRule: 'nonsense' }));
  expect(buildPayload(unreadable).recurrenceRule).toBe('nonsense');
  const off = changed(unreadable, it => withRepetition(it, false));
  expect(buildPayload(off).recurrenceRule).toBeNull();
  expect(ruleLineOf(changed(off, it => withRepetition(it, true)))).toBe(
    'RRULE:FREQ=DAILY;INTERVAL=1',
  );
});

test('the picker’s choices become rule texts', () => {
  const weekly = withFrequency(DAILY, 'WEEKLY', MONDAY);
  const rules = [
    toggleWeekday(weekly, 'MO'),
    toggleWeekday(withFrequency(DAILY, 'WEEKLY', '2025-03-09'), 'WE'),
    withFrequency(weekly, 'WORKDAY', MONDAY),
    withFrequency(withEnd(weekly, 'count', MONDAY, 10), 'MONTHLY', MONDAY, 'byWeekday'),
    withEnd(withFrequency(weekly, 'MONTHLY', MONDAY), 'until', MONDAY, 10),
    withEnd(DAILY, 'until', '2025-01-31', 10),
    withEnd(parseRRuleString('RRULE:FREQ=MONTHLY;BYDAY=3TU') ?? DAILY, 'count', MONDAY, 2),
  ];
  expect(rules.map(rule => ruleLineOf(chosen(rule)))).toEqual([
    'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=MO',
    'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=WE,SU',
    'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=MO,TU,WE,TH,FR',
    'RRULE:FREQ=MONTHLY;INTERVAL=1;BYDAY=MO;BYSETPOS=1;COUNT=10',
    'RRULE:FREQ=MONTHLY;INTERVAL=1;BYMONTHDAY=3;UNTIL=20250403T155959Z',
    'RRULE:FREQ=DAILY;INTERVAL=1;UNTIL=20250228T155959Z',
    'RRULE:FREQ=MONTHLY;INTERVAL=1;BYDAY=TU;BYSETPOS=3;COUNT=2',
  ]);
});

test('a start that is corrected, backwards too, takes the end along', () => {
  const moved = ['2025-04-03', '2025-03-04'].reduce(
    (form, date) => changed(form, it => withTime(it, 'startDate', date)),
    formOfEvent(anEvent()),
  );
  expect(moved).toMatchObject({ startDate: '2025-03-04', endDate: '2025-03-04' });
});

test.each<[string, ((form: ScheduleForm) => Partial<ScheduleForm>)[], string]>([
  [
    'an hour of Wednesday',
    [it => withTime(it, 'startTime', '10:00'), it => withTime(it, 'endTime', '11:00')],
    '2025-03-05',
  ],
  ['all of Wednesday', [it => withAllDay(it, true)], '2025-03-05'],
  [
    'a night',
    [
      it => withAllDay(it, true),
      it => withAllDay(it, false),
      it => withTime(it, 'endTime', '06:00'),
    ],
    '2025-03-06',
  ],
  [
    'what is to end on Thursday',
    [
      it => withTime(it, 'endDate', '2025-03-06'),
      it => withTime(it, 'endTime', '10:00'),
      it => withTime(it, 'startTime', '09:00'),
    ],
    '2025-03-06',
  ],
])('planned shortly before midnight, %s lasts no day more', (_, changes, endDate) => {
  const planned = formOfDraft({}, Date.parse('2025-03-02T22:40'));
  const stored = formOfEvent(
    anEvent({ startsAt: '2025-03-02T22:30:00+08:00', endsAt: '2025-03-03T00:30:00+08:00' }),
  );
  for (const late of [planned, stored]) {
    const moved = changed(late, it => withTime(it, 'startDate', '2025-03-05'));
    expect(changes.reduce(changed, moved)).toMatchObject({ startDate: '2025-03-05', endDate });
  }
});

test('what was chosen here by the start follows the start', () => {
  const monthly = withEnd(withFrequency(DAILY, 'MONTHLY', MONDAY), 'until', MONDAY, 10);
  const weekly = withFrequency(DAILY, 'WEEKLY', MONDAY);
  const moved = [monthly, weekly, toggleWeekday(weekly, 'WE')].map(rule =>
    ruleLineOf(changed(chosen(rule), it => withTime(it, 'startDate', '2025-05-13'))),
  );
  expect(moved).toEqual([
    'RRULE:FREQ=MONTHLY;INTERVAL=1;BYMONTHDAY=13;UNTIL=20250613T155959Z',
    'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=TU',
    'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=MO,WE',
  ]);
});

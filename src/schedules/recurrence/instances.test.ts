import { travelTo } from '../../../test/zone';
import { localTime } from '../../core/time/calendar';
import type { ScheduleEvent } from '../schedule';
import { anEvent } from '../testEvent';
import { expandScheduleEvents, getInstanceTzDate, takesPlaceOn } from './instances';
import { dateOf } from './move';
import { presentOccurrence } from './occurrence';

const inMarch = (...events: ScheduleEvent[]) =>
  expandScheduleEvents(events, '2025-03-01T00:00+08:00', '2025-03-31T23:59+08:00');
const daysOf = (...events: ScheduleEvent[]) =>
  inMarch(...events).map(instance => Number(getInstanceTzDate(instance).slice(8)));

describe.each(['Asia/Shanghai', 'America/New_York'])('on a device in %s', zone => {
  beforeEach(() => travelTo(zone));

  test.each([
    ['FREQ=WEEKLY;BYDAY=MO', [3, 10, 17, 24, 31]],
    ['FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR;COUNT=6', [3, 4, 5, 6, 7, 10]],
    ['FREQ=MONTHLY;BYMONTHDAY=3', [3]],
    ['FREQ=MONTHLY;BYDAY=MO;BYSETPOS=5', [31]],
    ['FREQ=MONTHLY;BYMONTH=3,6,9,12;BYDAY=MO,TU,WE,TH,FR;BYSETPOS=-1;COUNT=8', [31]],
    ['FREQ=DAILY;UNTIL=20250304T160000Z', [3, 4, 5]],
    ['FREQ=DAILY;BYMONTH=2;BYMONTHDAY=30', []],
  ])('%s from midnight falls on the days of the event’s own zone', (rule, days) => {
    expect(daysOf(anEvent({ rule, startsAt: '2025-03-03T00:00:00+08:00' }))).toEqual(days);
  });

  test('a bare date on which a series ends is one of the event’s own zone', () => {
    const recurrenceRule = { frequency: 'DAILY', until: '2025-03-04' };
    expect(daysOf(anEvent({ isRecurring: true, recurrenceRule }))).toEqual([3, 4]);
  });

  test.each(['FREQ=WEEKLY;UNTIL=99991231T235959Z', { frequency: 'WEEKLY', until: '9999-12-31' }])(
    '%j has no end',
    recurrenceRule => {
      const days = daysOf(anEvent({ isRecurring: true, recurrenceRule }));
      expect(days).toEqual([3, 10, 17, 24, 31]);
    },
  );

  test.each([
    ['09:00', ['08T14:00', '09T13:00', '10T13:00']],
    ['02:30', ['08T07:30', '09T07:30', '10T06:30']],
  ])(
    '%s stays on the clock when summer time begins, or moves on where it is skipped',
    (time, utc) => {
      const startsAt = `2025-03-08T${time}:00-05:00`;
      const series = anEvent({
        rule: 'FREQ=DAILY;COUNT=3',
        startsAt,
        timezone: 'America/New_York',
      });
      expect(
        inMarch(series).map(({ event }) => new Date(event.startsAt).toISOString().slice(8, 16)),
      ).toEqual(utc);
    },
  );

  test('exceptions take the place of occurrences, in the order of time whatever their offset', () => {
    const series = anEvent({ rule: 'FREQ=WEEKLY', recurrenceEndDate: '2025-03-24' });
    const exception = { isException: true, parentEventId: 'series' };
    const moved = anEvent({
      ...exception,
      id: 'moved',
      exceptionDate: '2025-03-10',
      startsAt: '2025-03-03T02:00:00Z',
    });
    const gone = anEvent({
      ...exception,
      id: 'gone',
      status: 'cancelled',
      startsAt: '2025-03-17T01:00:00Z',
    });
    expect(inMarch(moved, gone, series).map(({ event }) => event.id)).toEqual([
      'series',
      'moved',
      'series',
    ]);
    expect(daysOf(moved, gone, series)).toEqual([3, 3, 24]);
  });
});

// Moving such a series gave it a start, but no name.
test.each(['', 'DTSTART:20250303T010000Z\n'])(
  'a rule without its name shows too after "%s"',
  start => {
    const recurrenceRule = `${start}FREQ=WEEKLY;BYDAY=MO`;
    expect(daysOf(anEvent({ isRecurring: true, recurrenceRule }))).toEqual([3, 10, 17, 24, 31]);
  },
);

test.each([
  ['Asia/Shanghai', {}],
  ['Pacific/Honolulu', { allDay: true }],
  ['Pacific/Kiritimati', { allDay: true, timezone: 'Pacific/Pago_Pago' }],
])('seen in %s, a series is known to be gone from the day that it has left', (device, fields) => {
  travelTo(device);
  const tuesdays = anEvent({ ...fields, rule: 'FREQ=WEEKLY', startsAt: '2025-03-04T11:30:00Z' });
  const days = ['2025-03-03', '2025-03-04', '2025-03-10', '2025-03-11'];
  expect(days.filter(day => takesPlaceOn(tuesdays, day))).toEqual(['2025-03-04', '2025-03-11']);
});

test.each([
  ['before its first meeting', '2025-01-01T00:00Z', '2025-03-03'],
  ['during a meeting', '2025-03-10T01:59Z', '2025-03-10'],
  ['after it, when the next is another day', '2025-03-10T02:00Z', '2025-03-24'],
  ['when it is over', '2025-05-01T00:00Z', '2025-03-03'],
])('%s, a series that is opened as a whole shows the meeting that matters', (_, now, date) => {
  const weekly = anEvent({ rule: 'FREQ=WEEKLY;COUNT=5' });
  const present = presentOccurrence(weekly, Date.parse(now), day => day === '2025-03-17');
  expect(dateOf(present)).toBe(date);
});

test('an occurrence stands on the device’s day and is named by its own', () => {
  travelTo('Asia/Shanghai');
  const [instance] = inMarch(
    anEvent({ startsAt: '2025-03-04T01:00:00Z', timezone: 'America/New_York' }),
  );
  expect(instance && [instance.instanceDate, getInstanceTzDate(instance)]).toEqual([
    '2025-03-04',
    '2025-03-03',
  ]);
});

test('further west, a whole day stands below what is on the day before it', () => {
  travelTo('America/New_York');
  const day = { allDay: true, startsAt: '2025-03-04T16:00Z', endsAt: '2025-03-05T15:59:59Z' };
  const evening = anEvent({ startsAt: '2025-03-05T01:00Z' });
  expect(inMarch(anEvent(day), evening).map(it => it.instanceDate)).toEqual([
    '2025-03-04',
    '2025-03-05',
  ]);
});

test.each([
  ['America/New_York', 'Asia/Shanghai', '2025-02-28T16:00Z', '2025-03-01T16:00Z'],
  ['Asia/Shanghai', 'America/New_York', '2025-03-01T05:00Z', '2025-03-02T05:00Z'],
])('in %s, a whole day of %s stands on its own date', (device, timezone, startsAt, endsAt) => {
  travelTo(device);
  const day = { allDay: true, timezone, startsAt, endsAt };
  const month = [localTime('2025-03-01'), localTime('2025-03-31', '23:59:59')] as const;
  const events = [anEvent(day), anEvent({ ...day, rule: 'FREQ=WEEKLY;COUNT=2' })];
  expect(expandScheduleEvents(events, ...month).map(it => it.instanceDate)).toEqual([
    '2025-03-01',
    '2025-03-01',
    '2025-03-08',
  ]);
});

test.each([
  'FREQ=SECONDLY',
  'FREQ=DAILY;BYHOUR=+8,9;BYMINUTE=+0,1',
  'FREQ=WEEKLY;BYDAY=MO;BYSETPOS=9;COUNT=9000',
  'FREQ=DAILY;COUNT=9000',
  `FREQ=DAILY;BYDAY=${Array(9000).fill('MO')}`,
  'FREQ=DAILY;INTERVAL=-1',
  'FREQ=YEARLY;BYDAY=MO,TU;BYSETPOS=-1;COUNT=900',
  'nonsense',
])('%s costs only its own series', rule => {
  const log = jest.spyOn(console, 'error').mockImplementation();
  expect(daysOf(anEvent({ rule }), anEvent({ id: 'single', timezone: 'Mars/Olympus' }))).toEqual([
    3,
  ]);
  log.mockRestore();
});

import { travelTo } from '../../../test/zone';
import { anEvent } from '../testEvent';
import { clockTextOn } from '../times';
import { daysOf } from './useMonth';

const HOLIDAY = {
  allDay: true,
  startsAt: '2025-02-26T00:00+08:00',
  endsAt: '2025-03-02T23:59:59+08:00',
};
const TRIP = { startsAt: '2025-03-01T09:00+08:00', endsAt: '2025-03-03T10:00+08:00' };
const NIGHT = { startsAt: '2025-02-27T23:00+08:00', endsAt: '2025-02-28T01:00+08:00' };

test.each([
  ['whole days', HOLIDAY, '02-26', ['03-01 全天', '03-02 全天']],
  ['a journey', TRIP, '03-01', ['03-01 09:00 开始', '03-02 全天', '03-03 10:00 结束']],
  [
    'a journey until midnight',
    { ...TRIP, endsAt: '2025-03-03T00:00+08:00' },
    '03-01',
    ['03-01 09:00 开始', '03-02 全天'],
  ],
  [
    'three nights',
    { ...NIGHT, rule: 'FREQ=DAILY;COUNT=3' },
    '02-28',
    ['03-01 01:00 结束', '03-01 23:00 - 01:00', '03-02 01:00 结束'],
  ],
  [
    'what has no end',
    { ...TRIP, startsAt: '2025-03-30T09:00+08:00', endsAt: '9999-12-31T00:00+08:00' },
    '03-30',
    ['03-30 09:00 开始', '03-31 全天'],
  ],
  ['an evening until midnight', { ...NIGHT, endsAt: '2025-03-01T00:00+08:00' }, undefined, []],
  [
    'the last whole day of February further west',
    {
      allDay: true,
      timezone: 'America/New_York',
      startsAt: '2025-02-28T05:00Z',
      endsAt: '2025-03-01T04:59:59Z',
    },
    undefined,
    [],
  ],
])('in March %s stand on each of their days', (_, fields, begins, days) => {
  travelTo('Asia/Shanghai');
  const { beginning, lasting } = daysOf([anEvent(fields)], '2025-03-01', '2025-03-31');
  const shown = [...lasting].flatMap(([date, instances]) =>
    instances.map(({ event }) => `${date.slice(5)} ${clockTextOn(event, date)}`),
  );
  expect([[...beginning.keys()][0]?.slice(5), shown]).toEqual([begins, days]);
});

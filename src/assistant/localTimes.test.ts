import { parseLocalTime } from './localTimes';

test.each([
  ['2026-08-28', new Date(2026, 7, 28).getTime()],
  [' 2026-08-28 18:00:05', new Date(2026, 7, 28, 18, 0, 5).getTime()],
  ['2026-12-28 9:00', new Date(2026, 11, 28, 9).getTime()],
  ['2026/8/3 09:30', new Date(2026, 7, 3, 9, 30).getTime()],
  ['2026年8月3日', new Date(2026, 7, 3).getTime()],
  ['2026年8月3日9:30', new Date(2026, 7, 3, 9, 30).getTime()],
  ['2026-08-28T18:00:00.000+0800', Date.UTC(2026, 7, 28, 10)],
  ['2026-02-30 10:00:00', undefined],
  ['2026-08-28 25:00', undefined],
  ['明天下午', undefined],
])('the time %j is read as %s', (text, time) => {
  expect(parseLocalTime(text)).toBe(time);
});

test('an engine that reads 25:00 as one o’clock is not asked', () => {
  jest.spyOn(Date, 'parse').mockReturnValue(0);
  expect(['25:00', '10:75', '24:30'].map(time => parseLocalTime(`2026-08-28 ${time}`))).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

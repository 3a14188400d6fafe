import { waitForNextCheck } from './nextCheck';
import { getReminderPresets, parseCustomReminderTime } from './reminderTimes';

test('the presets cross the end of the year', () => {
  const presets = getReminderPresets(new Date(2026, 11, 31, 23, 30).getTime());
  expect(presets.map(({ timestamp }) => new Date(timestamp))).toEqual([
    new Date(2027, 0, 1, 0, 30),
    new Date(2027, 0, 1, 1, 30),
    new Date(2027, 0, 1, 9),
    new Date(2027, 0, 1, 14),
  ]);
});

test.each([
  [' 2028-02-29 ', ' 23:59 ', new Date(2028, 1, 29, 23, 59).getTime()],
  ['2027-02-29', '10:00', null],
  ['2026-13-01', '10:00', null],
  ['0026-04-05', '10:00', null],
  ['2026-4-5', '09:30', null],
  ['2026-04-05', '9:30', null],
  ['2026-04-05', '24:00', null],
])('an entry of "%s" "%s"', (date, time, moment) => {
  expect(parseCustomReminderTime(date, time)).toBe(moment);
});

const NOW = 1_000_000;
const at = (remindAt: number, retryCount = 0, sendingAt: number | null = null) => ({
  remindAt,
  retryCount,
  sendingAt,
});

test.each([
  ['nothing waits', [], null],
  ['one has failed once', [at(0, 1)], 10_000],
  ['one keeps failing', [at(0, 2000)], 300_000],
  ['a later one is due before its next attempt', [at(0, 9), at(NOW + 1000)], 1000],
  ['an attempt was cut off', [at(0, 0, NOW - 20_000)], 40_000],
])('the next check when %s', (_, reminders, wait) => {
  expect(waitForNextCheck(reminders, NOW)).toBe(wait);
});

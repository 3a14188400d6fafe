import { travelTo } from '../../../test/zone';
import { onDeviceClock, timeOfStored } from './beijingTime';
import { formatTimeLabel } from './timeLabel';

test.each([
  ['just now', new Date(2026, 2, 7, 9, 5), '09:05'],
  ['the first moment of today', new Date(2026, 2, 7), '00:00'],
  ['last night', new Date(2026, 2, 6, 23, 59), '昨天'],
  ['this year', new Date(2026, 0, 3, 12), '1/3'],
  ['the last day of last year', new Date(2025, 11, 31, 12), '2025/12/31'],
])('the time of a conversation: %s', (_, time, label) => {
  expect(formatTimeLabel(time.getTime(), new Date(2026, 2, 7, 10))).toBe(label);
});

test('an unreadable time shows nothing', () => expect(formatTimeLabel('soon')).toBe(''));

test('a message keeps its time, however old it is', () => {
  expect(timeOfStored('2016-02-29 08:00:00')).toBe(Date.UTC(2016, 1, 29));
});

test.each([
  ['2026-01-05 09:00:07', '2026-01-04 20:00:07'],
  ['2026-07-05T09:00:07.250', '2026-07-04 21:00:07'],
  ['2026-01-05T09:00', '2026-01-04 20:00'],
  ['2026-01-05T09:00:00Z', '2026-01-05 04:00:00'],
  ['2026-01-05', '2026-01-05'],
  ['上周', '上周'],
])('in New York the service’s %s shows as %s', (text, shown) => {
  travelTo('America/New_York');
  expect(onDeviceClock(text)).toBe(shown);
});

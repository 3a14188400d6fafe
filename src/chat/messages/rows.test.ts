import { formatTime } from '../../core/time/timeLabel';
import type { DisplayMessage } from '../displayMessage';
import { aMessage } from '../testMessage';
import { toRows } from './rows';

const at = (text: string) => new Date(`2026-03-05T${text}`).getTime();

const messageAt = (id: string, time: string, over?: Partial<DisplayMessage>) =>
  aMessage({ id, timestamp: at(time), ...over });

test('a time line stands above the first message and after more than five minutes', () => {
  const rows = toRows(
    [
      messageAt('a', '10:00:00'),
      messageAt('b', '10:05:00'),
      messageAt('c', '10:10:01'),
      messageAt('late', '10:02:00'),
    ],
    at('12:00'),
  );
  expect(rows.map(row => (row.kind === 'time' ? row.text : row.key))).toEqual([
    '10:00',
    'a',
    'b',
    '10:10',
    'c',
    'late',
  ]);
});

test('messages of one person stand together until somebody else, a notice or a pause comes', () => {
  const rows = toRows([
    messageAt('first', '10:00'),
    messageAt('second', '10:01'),
    messageAt('answer', '10:02', { senderId: 'bob' }),
    messageAt('recalled', '10:03', { senderId: 'bob', type: 'action' }),
    messageAt('after the notice', '10:03', { senderId: 'bob' }),
    messageAt('after a pause', '11:00', { senderId: 'bob' }),
  ]);
  const close = rows.flatMap(row => (row.kind === 'message' && row.continuesRun ? row.key : []));
  expect(close).toEqual(['second']);
});

test.each([
  ['2026-03-05T00:00', '00:00'],
  ['2026-03-05T23:30', '23:30'],
  ['2026-03-04T23:59', '昨天 23:59'],
  ['2026-03-04T00:00', '昨天 00:00'],
  ['2026-03-03T23:59', '3月3日 23:59'],
  ['2024-12-31T09:05', '12月31日 09:05'],
])('%s reads as %s at noon of March 5th', (time, text) => {
  expect(formatTime(new Date(time).getTime(), at('12:00'))).toBe(text);
});

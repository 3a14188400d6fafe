import { scheduleCardAttendeeText, scheduleCardTimeText } from './scheduleCardText';

/** Already the 6th in Shanghai. */
const NOW = Date.parse('2026-03-05T17:00:00Z');

test.each([
  ['2026-03-05T16:00:00Z', '2026-03-05T17:30:00Z', false, '3月6日 周五 (今天) 00:00 - 01:30'],
  [
    '2026-03-05 15:00:00',
    '2026-03-06T01:00:00Z',
    false,
    '3月5日 周四 (昨天) 23:00 - 3月6日 周五 09:00',
  ],
  ['2026-03-08T01:05:00Z', 'soon', false, '3月8日 周日 09:05'],
  ['2026-03-07T01:00:00Z', '', true, '3月7日 周六 (明天) 全天'],
  ['2026-03-07T01:00:00Z', '2026-03-09T01:00:00Z', true, '3月7日 周六 - 3月9日 周一 全天'],
  ['never', '', false, ''],
])('from %s to %s, all day %s: %s', (startsAt, endsAt, allDay, text) => {
  const event = { startsAt, endsAt, allDay, timezone: 'Asia/Shanghai' };
  expect(scheduleCardTimeText(event, NOW)).toBe(text);
});

test('three attendees are named, all are counted', () => {
  const people = [
    {},
    { userName: '甲', responseStatus: 'accepted' },
    { userId: '2' },
    { userName: '丙' },
  ];
  expect(scheduleCardAttendeeText(people)).toEqual({ names: '甲✓、2、丙', total: 4 });
  expect(scheduleCardAttendeeText([...people, { userName: '丁' }]).names).toBe('甲✓、2、丙 等');
});

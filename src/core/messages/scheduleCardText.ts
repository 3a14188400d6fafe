/** What the card of a schedule or meeting says of its time and its people. */
import { twoDigits, WEEKDAY_NAMES } from '../time/calendar';
import { DAY } from '../time/durations';
import { deviceZone, toWallTime } from '../time/timeZones';

interface EventTime {
  /** Instants, as ISO texts. */
  startsAt?: string;
  endsAt?: string;
  allDay?: boolean;
  /** The event's own zone; without a known one, the device's. */
  timezone?: string;
}

const RELATIVE_DAYS = new Map([
  [-1, ' (昨天)'],
  [0, ' (今天)'],
  [1, ' (明天)'],
]);

/** "3月5日 周四 (今天) 09:30 - 10:30"; nothing without a valid start. */
export function scheduleCardTimeText(event: EventTime, now = Date.now()): string {
  const clockOf = clockIn(event.timezone);
  const start = clockOf(instantOf(event.startsAt));
  if (!start) return '';
  const end = clockOf(instantOf(event.endsAt));
  const lastDay = end && end.day !== start.day ? end.date : undefined;
  const firstDay = start.date + (RELATIVE_DAYS.get(start.day - (clockOf(now)?.day ?? 0)) ?? '');
  if (event.allDay) return lastDay ? `${start.date} - ${lastDay} 全天` : `${firstDay} 全天`;
  if (!end) return `${firstDay} ${start.time}`;
  return `${firstDay} ${start.time} - ${lastDay ? `${lastDay} ` : ''}${end.time}`;
}

interface Attendee {
  userId?: string;
  userName?: string;
  responseStatus?: string;
}

const NAMED_ATTENDEES = 3;

/** The total counts those without a name too. */
export function scheduleCardAttendeeText(attendees: readonly Attendee[] = []) {
  const names = attendees.flatMap(({ userName, userId, responseStatus }) => {
    const name = userName || userId;
    return name ? [responseStatus === 'accepted' ? `${name}✓` : name] : [];
  });
  const more = names.length > NAMED_ATTENDEES ? ' 等' : '';
  return { names: names.slice(0, NAMED_ATTENDEES).join('、') + more, total: attendees.length };
}

/** A time without an offset is one of UTC. */
const instantOf = (text = '') => Date.parse(text.replace(/^([\d-]{10})[T ]([\d:.]+)$/, '$1T$2Z'));

/** Reads instants on the clock of a zone. */
const clockIn = (zone: string | undefined) => (instant: number) => {
  // Beyond these a time is nonsense, and near the ends of `Date` no clock can be asked.
  if (!(Math.abs(instant) < Date.UTC(10_000, 0))) return undefined;
  const wall = new Date(toWallTime(instant, zone || deviceZone()));
  return {
    day: Math.floor(wall.getTime() / DAY),
    date: `${wall.getUTCMonth() + 1}月${wall.getUTCDate()}日 周${WEEKDAY_NAMES[wall.getUTCDay()]}`,
    time: `${twoDigits(wall.getUTCHours())}:${twoDigits(wall.getUTCMinutes())}`,
  };
};

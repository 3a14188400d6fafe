/** Series: their exceptions, their ends, and what of all events lies in a range of time. */
import { isDeepStrictEqual } from 'node:util';
import { addDays, isDateKey } from '../../src/core/time/calendar';
import { DAY } from '../../src/core/time/durations';
import { dateKeyIn } from '../../src/core/time/timeZones';
import { dateOf, movedDate, onOtherDay } from '../../src/schedules/recurrence/move';
import { occurrenceOn } from '../../src/schedules/recurrence/occurrence';
import { nextStart, startsBetween } from '../../src/schedules/recurrence/starts';
import type { Context } from '../context';
import { shared } from '../feature';
import { Refusal } from '../replies';
import { eventsOf, type StoredEvent, takesPart, unlessUnworkable } from './events';

export const seriesOf = shared((context: Context) => {
  const events = eventsOf(context);
  /** By event: until when none of its occurrences begins. The clock asks every few seconds. */
  const quiet = new Map<string, { version: number; until: number }>();
  const exceptionsOf = ({ id }: StoredEvent) =>
    events.find(event => event.parentEventId === id, id);

  /**
   * Keeps the event, and a series that takes its place from some day on. Exceptions go to whichever
   * has their day, or the day that has become of it, and else end.
   */
  function put(event: StoredEvent, successor?: StoredEvent): void {
    const before = events.get(event.id) ?? event;
    const series = [event, successor].flatMap(it => (it ? events.put(it) : []));
    const moved = successor ?? event;
    const move = {
      from: successor ? addDays(event.recurrenceEndDate, 1) : dateOf(before),
      to: dateOf(moved),
    };
    const isSamePattern =
      patternOf(onOtherDay(before.recurrenceRule, move)) === patternOf(moved.recurrenceRule);
    for (const exception of exceptionsOf(event)) {
      const { exceptionDate: date } = exception;
      const days = isSamePattern ? [date, movedDate(moved.recurrenceRule, date, move)] : [date];
      const [place] = days.flatMap(day =>
        series.filter(it => occursOn(it, day)).map(it => occurrenceOn(it, day)),
      );
      if (place) events.put(following(exception, before, place));
      else events.remove(exception.id);
    }
  }

  return {
    put: (...series: Parameters<typeof put>) => context.changes.run(() => put(...series)),

    /** The record that stands for one occurrence; a new one is not kept before it is put. */
    exceptionOn: (series: StoredEvent, date: string): StoredEvent =>
      exceptionsOf(series).find(({ exceptionDate }) => exceptionDate === date) ?? {
        ...occurrenceOn(series, date),
        id: context.nextId(),
        version: 0,
        isRecurring: false,
        recurrenceRule: '',
        recurrenceEndDate: '',
        isException: true,
        parentEventId: series.id,
        exceptionDate: date,
      },

    /** What this person's calendar needs for a range. */
    inRange(userId: string, from: number, to: number): StoredEvent[] {
      const own = events.find(
        event => event.status === 'active' && takesPart(event, userId) && reaches(event, from, to),
        userId,
      );
      const ownById = new Map(own.map(event => [event.id, event]));
      // Of an occurrence that is cancelled, elsewhere or without this person, only that it is gone.
      const organizers = new Set(own.map(({ organizerId }) => organizerId));
      const exceptions = [...organizers].flatMap(id => events.of(id, '"isException":true'));
      const gaps = exceptions.flatMap(({ id, parentEventId, exceptionDate }): StoredEvent[] => {
        const series = ownById.get(parentEventId);
        if (!series || ownById.has(id)) return [];
        const gap = {
          ...occurrenceOn(series, exceptionDate),
          isRecurring: false,
          recurrenceRule: '',
        };
        const marks = { id, parentEventId, exceptionDate, isException: true, description: '' };
        return reaches(gap, from, to) ? [{ ...gap, ...marks, status: 'cancelled' }] : [];
      });
      return [...own, ...gaps];
    },

    /** Whether it begins then, or an occurrence of it for which no exception stands. */
    beginsBetween(event: StoredEvent, from: number, to: number): boolean {
      const first = Date.parse(event.startsAt);
      if (!event.isRecurring) return first >= from && first <= to;
      const { id, version } = event;
      const known = quiet.get(id);
      if (known?.version === version && to < known.until) return false;
      const next = unlessUnworkable(() => nextStart(event, to + 1)) ?? Number.POSITIVE_INFINITY;
      quiet.set(id, { version, until: next });
      const starts = unlessUnworkable(() => startsBetween(event, from, to)) ?? [];
      return starts
        .map(start => dateKeyIn(start, event.timezone))
        .some(date => !exceptionsOf(event).some(({ exceptionDate }) => exceptionDate === date));
    },
  };
});

/** The date, when the series takes place on it. */
export function dateIn(series: StoredEvent, date: unknown): string {
  if (isDateKey(date) && occursOn(series, date)) return date;
  throw new Refusal('000404', '这一天没有该日程');
}

/** Cancelled altogether when nothing of it comes before that day. */
export function endedBefore(series: StoredEvent, date: string): StoredEvent {
  const ended = { ...series, recurrenceEndDate: addDays(date, -1), version: series.version + 1 };
  const hasPast = nextStart(ended, Date.parse(series.startsAt)) !== undefined;
  return hasPast ? ended : { ...ended, status: 'cancelled' };
}

/** "Ten times", split after the third, goes on seven times: unless the number itself was changed. */
export function withRemainingCount(successor: StoredEvent, ended: StoredEvent, date: string) {
  const [count, formerCount] = [successor, ended].map(it => COUNT.exec(it.recurrenceRule)?.[1]);
  if (!count || count !== formerCount) return successor;
  const past = startsBetween(ended, Date.parse(ended.startsAt), Date.parse(date) + DAY).length;
  const recurrenceRule = successor.recurrenceRule.replace(COUNT, `COUNT=${Number(count) - past}`);
  return { ...successor, recurrenceRule };
}

const COUNT = /COUNT=(\d+)/;

/** Beside its time and its guests. */
const FACTS = ['title', 'description', 'location', 'eventType', 'reminder'] as const;

/**
 * The exception of that occurrence. Whoever was taken off the series or added to it, is so for its
 * changed occurrences too; what those have like their series goes with it.
 */
function following(exception: StoredEvent, before: StoredEvent, place: StoredEvent): StoredEvent {
  const staying = exception.attendees
    .filter(({ userId }) => takesPart(place, userId) || !takesPart(before, userId))
    .map(guest => {
      const [former, next] = [before, place].map(event => guestOf(event, guest.userId));
      return next && guest.responseStatus === former?.responseStatus ? next : guest;
    });
  const added = place.attendees.filter(
    ({ userId }) => !takesPart(before, userId) && !takesPart(exception, userId),
  );
  const former = occurrenceOn(before, exception.exceptionDate);
  const timing = isSameTime(exception, former) ? place : exception;
  const { startsAt, endsAt, allDay, timezone } = timing;
  const followed = FACTS.filter(name => isDeepStrictEqual(exception[name], before[name]));
  const facts = Object.fromEntries(followed.map(name => [name, place[name]]));
  const isSame =
    staying.length === exception.attendees.length &&
    added.length === 0 &&
    isSameTime(exception, timing) &&
    followed.every(name => isDeepStrictEqual(exception[name], place[name]));
  return {
    ...exception,
    ...facts,
    ...{ startsAt, endsAt, allDay, timezone },
    parentEventId: place.id,
    exceptionDate: dateOf(place),
    attendees: [...staying, ...added],
    version: exception.version + (isSame ? 0 : 1),
  };
}

const guestOf = ({ attendees }: StoredEvent, id: string) =>
  attendees.find(({ userId }) => userId === id);

export const isSameTime = (one: StoredEvent, other: StoredEvent) =>
  Date.parse(one.startsAt) === Date.parse(other.startsAt) &&
  Date.parse(one.endsAt) === Date.parse(other.endsAt) &&
  one.allDay === other.allDay;

/** Which days a rule names, whenever it begins and ends. */
const patternOf = (rule: string) => rule.replace(/^DTSTART.*\s*|;(UNTIL|COUNT)=\w+/gim, '').trim();

function occursOn(series: StoredEvent, date: string): boolean {
  if (!series.isRecurring || series.status === 'cancelled') return false;
  const starts = startsBetween(series, Date.parse(date) - DAY, Date.parse(date) + 2 * DAY);
  return starts.some(start => dateKeyIn(start, series.timezone) === date);
}

function reaches(event: StoredEvent, from: number, to: number): boolean {
  if (Date.parse(event.startsAt) > to) return false;
  if (!event.isRecurring) return Date.parse(event.endsAt) > from;
  const isEndless = !event.recurrenceEndDate && !/COUNT|UNTIL/.test(event.recurrenceRule);
  // A whole day of another zone may begin there after this one's range.
  const within = to + DAY - from;
  return isEndless || unlessUnworkable(() => nextStart(event, from, within)) !== undefined;
}

/**
 * Who was in which group on which day, and what held there. A day is judged by that, whatever has
 * been changed since.
 */
import { DEFAULT_CLOCK_CONFIG, lacksPlace } from '../../src/attendance/admin/records';
import { dateKeyIn } from '../../src/core/time/timeZones';
import type { Absence } from '../accounts/companies';
import type { Books, Group, Membership, Stay, Worker } from './books';
import { keyOf } from './books';
import { appliesOn, calendarDay, type Shift, shiftOn, workDateAt } from './shifts';

/** Holds from today on. After midnight that is the new day, unless a shift is still under way. */
export function changeGroup(books: Books, changed: Group, now: number): void {
  const { former = [], ...before } = books.groups.get(changed.id) ?? changed;
  const hoursOn = (day: string, group: Group) =>
    shiftOn(day, group, books.specialDatesOf(group)).hours;
  const workDate = workDateAt(now, before);
  const hours = hoursOn(workDate, before);
  const date = dateKeyIn(now, before.timezone);
  const until = date < workDate || (hours && now < hours.end) ? workDate : date;
  const last = former.at(-1);
  const isMoved = hoursOn(until, changed)?.start !== hoursOn(until, before)?.start;
  // Of several changes on one day only the last has held at its end.
  const noted =
    last?.until === until
      ? former.map(it => (it === last && isMoved ? { ...it, changedAt: now } : it))
      : [...former, { until, changedAt: now, group: before }];
  books.groups.put({ ...changed, former: noted });
}

/** The group itself may be gone by then: the member takes along what held there. */
export function leaveGroup(books: Books, membership: Membership, now: number): void {
  const { id, groupId, joinedAt } = membership;
  const group = books.groups.get(groupId);
  const stays = books.formerStays.get(id)?.stays ?? [];
  if (group) books.formerStays.put({ id, stays: [...stays, { group, joinedAt, leftAt: now }] });
  books.memberships.remove(id);
}

/**
 * What a day asks of this person: nothing where they were in no group, nor, unless they have
 * clocked, where they came or left in the middle of its work, or the group asked for it only later.
 */
export function shiftsOf(books: Books, worker: Worker, today: string) {
  const membership = books.memberships.get(keyOf(worker));
  const group = membership && books.groups.get(membership.groupId);
  const former = books.formerStays.get(keyOf(worker))?.stays ?? [];
  const last: Stay[] = group ? [{ group, joinedAt: membership.joinedAt }] : [];
  const absences = books.absencesOf(worker);
  const stays = [...former, ...last]
    .flatMap(stay => without(absences, { leftAt: NEVER, ...stay }))
    .map(stay => ({
      ...stay,
      isCurrent: stay.leftAt === NEVER,
      joinedOn: dateIn(stay.group, stay.joinedAt),
      leftOn: stay.leftAt === NEVER ? undefined : dateIn(stay.group, stay.leftAt),
      specialDates: books.specialDatesOf(stay.group),
    }));

  return (date: string, firstClock?: number): Shift | undefined => {
    const hasClocked = firstClock !== undefined;
    const shifts = stays.flatMap(({ joinedOn, leftOn = date, isCurrent, ...stay }) => {
      const group = asItWas(stay.group, date);
      if (date < joinedOn || date > leftOn || !appliesOn(date, group)) return [];
      const shift = shiftOn(date, group, stay.specialDates);
      const { start, end } = shift.hours ?? calendarDay(date, group.timezone);
      const { group: before, changedAt = 0 } = asItBegan(stay.group, date);
      const wasAsked = [group, before].every(it => {
        const { isWorkDay, hours } = shiftOn(date, it, stay.specialDates);
        // Whoever was still to come in the evening has not missed the morning.
        const isInTime = start >= changedAt || !hours || hours.start < changedAt;
        return appliesOn(date, it) && isWorkDay && isInTime && canClock(it);
      });
      const isFromStart = wasAsked && stay.joinedAt <= start && start < stay.leftAt;
      const isWhole = isFromStart && end <= stay.leftAt;
      const isAhead = isCurrent && date >= today;
      const isBegun = hasClocked && stay.joinedAt <= firstClock && firstClock < stay.leftAt;
      const holds = isWhole || isAhead || hasClocked || !shift.isWorkDay;
      return { shift, isFromStart, isWhole, isBegun, holds };
    });
    // Whoever is moved in the midst of a day ends it as they began it.
    const own =
      shifts.find(it => it.isBegun) ??
      shifts.findLast(it => it.isWhole) ??
      shifts.findLast(it => it.holds);
    if (!own || shifts.some(it => it.isFromStart)) return own?.shift;
    // Nobody is late for work that had begun before it was asked of them.
    return { ...own.shift, lateGrace: NEVER };
  };
}

const NEVER = Number.POSITIVE_INFINITY;

/** What is left of a stay without the time in which the person was not at the company. */
const without = (absences: readonly Absence[], stay: Required<Stay>) =>
  absences.reduce(
    (parts, { from, until = NEVER }) =>
      parts
        .flatMap(part => [
          { ...part, leftAt: Math.min(part.leftAt, from) },
          { ...part, joinedAt: Math.max(part.joinedAt, until) },
        ])
        .filter(({ joinedAt, leftAt }) => joinedAt < leftAt),
    [stay],
  );

/** By the group's days of that time: a night shift, or another zone, begins them at other hours. */
const dateIn = (group: Group, instant: number) =>
  workDateAt(instant, asItWas(group, workDateAt(instant, group)));

/** At the end of that day. */
const asItWas = (group: Group, date: string): Group =>
  group.former?.find(({ until }) => date < until)?.group ?? group;

const asItBegan = (group: Group, date: string) =>
  group.former?.find(({ until }) => date <= until) ?? { group, changedAt: 0 };

const canClock = ({ config = DEFAULT_CLOCK_CONFIG }: Group) => !lacksPlace(config);

/**
 * Who was in which group on which day, and what held there. A day is judged by that, whatever has
 * been changed since.
 */
import type { Books, Group, Membership, Stay, Worker } from './books';
import { keyOf } from './books';
import { workDateAt } from './shifts';

/** Holds from today on. */
export function changeGroup(books: Books, changed: Group, now: number): void {
  const { former = [], ...before } = books.groups.get(changed.id) ?? changed;
  const until = workDateAt(now, before);
  // Of several changes on one day only the last has held at its end.
  const isFirstToday = former.at(-1)?.until !== until;
  books.groups.put({
    ...changed,
    former: isFirstToday ? [...former, { until, group: before }] : former,
  });
}

/** The group itself may be gone by then: the member takes along what held there. */
export function leaveGroup(books: Books, membership: Membership, now: number): void {
  const { id, groupId, joinedAt } = membership;
  const group = books.groups.get(groupId);
  const stays = books.formerStays.get(id)?.stays ?? [];
  if (group) books.formerStays.put({ id, stays: [...stays, { group, joinedAt, leftAt: now }] });
  books.memberships.remove(id);
}

/** By what a day of this person is judged; by nothing where they were in no group. */
export function termsOf(books: Books, worker: Worker) {
  const membership = books.memberships.get(keyOf(worker));
  const group = membership && books.groups.get(membership.groupId);
  const former = books.formerStays.get(keyOf(worker))?.stays ?? [];
  const last: Stay[] = group ? [{ group, joinedAt: membership.joinedAt }] : [];
  const stays = [...former, ...last].map(stay => ({
    ...stay,
    joinedOn: joinedOn(stay),
    specialDates: books.specialDatesOf(stay.group),
  }));
  const absences = books.absencesOf(worker);
  return (date: string) => {
    const isBefore = (time: number | undefined, group: Group) =>
      time === undefined || date < workDateAt(time, group);
    const stay = stays.findLast(
      ({ group, joinedOn, leftAt }) => date >= joinedOn && isBefore(leftAt, group),
    );
    if (!stay) return undefined;
    const { group, specialDates } = stay;
    const isAway = absences.some(
      ({ from, until }) => !isBefore(from, group) && isBefore(until, group),
    );
    return isAway ? undefined : { group: asItWas(group, date), specialDates };
  };
}

/** By the group's days of that time: a night shift, or another zone, begins them at other hours. */
const joinedOn = ({ group, joinedAt }: Stay) =>
  workDateAt(joinedAt, asItWas(group, workDateAt(joinedAt, group)));

const asItWas = (group: Group, date: string): Group =>
  group.former?.find(({ until }) => date < until)?.group ?? group;

/** Events as they are kept, and who may see and change one. */

import { asInteger, asOneOf, asText, asTexts, type Fields } from '../../src/core/read';
import { isDateKey } from '../../src/core/time/calendar';
import { nextStart } from '../../src/schedules/recurrence/starts';
import { asTime, EVENT_TYPES, type ScheduleEvent } from '../../src/schedules/schedule';
import type { Context } from '../context';
import { shared } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { groupsOf } from '../groups/groups';
import { nameOf, peopleNamed } from '../people/people';
import { dailyAllowance } from '../records/allowance';
import { collection } from '../records/collection';
import { refuseTooLong } from '../records/listed';
import { Refusal } from '../replies';

export interface StoredEvent extends Omit<ScheduleEvent, 'organizerName' | 'attendees'> {
  attendees: Omit<ScheduleEvent['attendees'][number], 'userName'>[];
  sourceConversationId?: string;
}

/** Minutes: a year. */
const LONGEST_LEAD = 365 * 24 * 60;

/**
 * What one person may put into another's calendar, who can't take it out again. Series are also
 * counted together: each is worked out whenever that calendar is opened.
 */
const DAILY_INVITATIONS = 50;
const MOST_SERIES = 60;

/** Without its guests. Calendars ask for a month of them. */
const LARGEST_EVENT = 15_000;

export const takesPart = ({ organizerId, attendees }: StoredEvent, id: string) =>
  organizerId === id || attendees.some(({ userId }) => userId === id);

export const eventsOf = shared((context: Context) => {
  const { database, accounts, nextId } = context;
  const records = collection<StoredEvent>(database, 'schedules', { owner: 'organizerId' });

  const invitations = dailyAllowance(context, 'schedule_invitations', DAILY_INVITATIONS);

  /** Changed occurrences and the rest of a series that was split are events of their own. */
  function countInvitations({ id, organizerId, attendees, isRecurring }: StoredEvent): void {
    const before = records.get(id);
    const isKnown = (userId: string) =>
      before?.isRecurring === isRecurring && takesPart(before, userId);
    const invited = attendees
      .map(({ userId }) => userId)
      .filter(userId => userId !== organizerId && !isKnown(userId));
    if (invited.length === 0) return;
    const series = (isRecurring ? records.of(organizerId) : [])
      .filter(it => it.isRecurring && it.status === 'active' && it.id !== id)
      .filter(it => invited.some(userId => takesPart(it, userId)) && goesOn(it, context.now()));
    context.changes.run(() => {
      for (const userId of invited) {
        const name = nameOf(accounts, userId);
        if (series.filter(it => takesPart(it, userId)).length >= MOST_SERIES) {
          throw mistake(`你与${name}的重复日程过多，请先取消一些`);
        }
        const pair = `${organizerId} ${userId}`;
        if (!invitations.take(pair)) throw mistake(`今天邀请${name}过于频繁，请明天再试`);
      }
    });
  }

  /** An event that was planned in a conversation invites all who are in that. */
  function isInSource({ sourceConversationId: id }: StoredEvent, userId: string): boolean {
    return id !== undefined && (id === userId || groupsOf(context).memberIds(id).includes(userId));
  }

  const wasShown = (event: StoredEvent, userId: string) =>
    context.im.cardSenders(userId, event.id).some(sender => takesPart(event, sender));

  /** Strangers are not told that it exists. */
  function toRead(id: string, userId: string): StoredEvent {
    const event = records.get(id);
    if (event && [takesPart, isInSource, wasShown].some(applies => applies(event, userId))) {
      return event;
    }
    throw new Refusal('000404', '日程不存在或不可见');
  }

  function toAnswer(id: string, userId: string): StoredEvent {
    const event = toRead(id, userId);
    if (event.status === 'cancelled') throw new Refusal('000409', '日程已取消');
    return event;
  }

  return {
    ...records,
    toRead,
    toAnswer,

    toChange(id: string, userId: string): StoredEvent {
      const event = toAnswer(id, userId);
      if (event.organizerId !== userId) throw new Refusal('000403', '只有组织者可以修改日程');
      return event;
    },

    /** Not kept before it is put. */
    blank: (organizerId: string): StoredEvent => ({
      id: nextId(),
      version: 1,
      status: 'active',
      organizerId,
      eventType: 'schedule',
      title: '',
      description: '',
      location: '',
      attendees: [],
      reminder: undefined,
      startsAt: '',
      endsAt: '',
      allDay: false,
      timezone: '',
      sourceMessageIds: [],
      isRecurring: false,
      recurrenceRule: '',
      recurrenceEndDate: '',
      isException: false,
      parentEventId: '',
      exceptionDate: '',
    }),

    /** A request states the whole event. Those who stay invited keep their answers. */
    changedBy(body: Fields, event: StoredEvent): StoredEvent {
      const [startsAt, endsAt] = [asTime(body.startsAt), asTime(body.endsAt)];
      const words = asTexts(body, 'title', 'description', 'location', 'timezone');
      if (!words.title.trim()) throw mistake('请输入标题');
      if (!startsAt || !endsAt) throw mistake('时间格式不正确');
      if (Date.parse(endsAt) <= Date.parse(startsAt)) throw mistake('结束时间必须晚于开始时间');
      const guests = peopleNamed(accounts, body.attendeeUserIds);
      const newcomers = guests.filter(id => !takesPart(event, id));
      friendshipsOf(context).refuseWhoIsBlocked(event.organizerId, newcomers);
      const recurrenceRule = event.isException ? '' : (asText(body.recurrenceRule) ?? '');
      const changed: StoredEvent = {
        ...event,
        ...words,
        startsAt,
        endsAt,
        allDay: body.allDay === true,
        eventType: asOneOf(body.eventType, EVENT_TYPES) ?? 'schedule',
        attendees: guests.map(
          userId =>
            event.attendees.find(attendee => attendee.userId === userId) ?? {
              userId,
              responseStatus: userId === event.organizerId ? 'accepted' : 'needsAction',
            },
        ),
        reminder: reminderOf(body.reminderMinutes),
        isRecurring: recurrenceRule !== '',
        recurrenceRule,
        recurrenceEndDate: recurrenceRule && endDateOf(body, event),
      };
      const { attendees: _, ...listed } = changed;
      refuseTooLong(listed, LARGEST_EVENT);
      if (changed.isRecurring) checkRule(changed);
      countInvitations(changed);
      return changed;
    },

    show: ({ sourceConversationId: _, ...event }: StoredEvent) => ({
      ...event,
      recurrenceRule: event.recurrenceRule || null,
      recurrenceEndDate: event.recurrenceEndDate || null,
      organizerName: nameOf(accounts, event.organizerId),
      attendees: event.attendees.map(it => ({ ...it, userName: nameOf(accounts, it.userId) })),
    }),
  };
});

export function reminderOf(minutes: unknown): StoredEvent['reminder'] {
  const minutesBefore = asInteger(minutes, 0, LONGEST_LEAD);
  return minutesBefore === undefined ? undefined : { minutesBefore };
}

/** A client that doesn't know of it leaves it as it is. */
function endDateOf(body: Fields, { recurrenceEndDate }: StoredEvent): string {
  if (body.recurrenceEndDate === undefined) return recurrenceEndDate;
  return isDateKey(body.recurrenceEndDate) ? body.recurrenceEndDate : '';
}

const goesOn = (series: StoredEvent, now: number) =>
  unlessUnworkable(() => nextStart(series, now)) !== undefined;

/**
 * A rule that has a first occurrence can still be more than the library will work through years
 * later. Anybody can invite to one, so it must not take other events down with it.
 */
export function unlessUnworkable<Result>(reckon: () => Result): Result | undefined {
  try {
    return reckon();
  } catch {
    return undefined;
  }
}

/** A series without an occurrence would be saved and never seen again. */
function checkRule(series: StoredEvent): void {
  let first: number | undefined;
  try {
    first = nextStart(series, Date.parse(series.startsAt));
  } catch {
    throw mistake('重复规则无效');
  }
  if (first === undefined) throw mistake('按此重复规则不会产生任何日程');
}

const mistake = (sentence: string) => new Refusal('000400', sentence);

/** Schedules and meetings. Phones expand a series themselves; here it is cut and given exceptions. */

import { asOneOf, asText, asTextList } from '../../src/core/read';
import { dayOf, monthOf } from '../../src/core/time/calendar';
import { MINUTE } from '../../src/core/time/durations';
import { dateOf } from '../../src/schedules/recurrence/move';
import { occurrenceOn } from '../../src/schedules/recurrence/occurrence';
import { asTime, EVENT_WORDS, RESPONSES } from '../../src/schedules/schedule';
import type { Api, Context } from '../context';
import type { Feature } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { nameOf } from '../people/people';
import { dailyAllowance } from '../records/allowance';
import { nextVersion } from '../records/versions';
import { bodyOf, Refusal, success } from '../replies';
import { asTimePasses, throughAll } from '../ticking';
import { eventsOf, reminderOf, type StoredEvent, takesPart } from './events';
import { seedSchedules } from './seed';
import { dateIn, endedBefore, isSameTime, seriesOf, withRemainingCount } from './series';

/** Whoever goes on moving a meeting, or cancelling it, tells its guests no more than so often a day. */
const TOLD_CHANGES = 3;

/** Of the messages that an event was made from. */
const MOST_SOURCES = 50;

export function schedules(context: Context): Feature {
  const events = eventsOf(context);
  const series = seriesOf(context);
  const friendships = friendshipsOf(context);
  const toldChanges = dailyAllowance(context, 'schedule_moves', TOLD_CHANGES);
  const toldGuests = dailyAllowance(context, 'schedule_guests', 1);

  /**
   * Whoever has blocked the organizer since stays invited, and hears nothing of it; nor does a
   * stranger who has not answered.
   */
  function isToHear(userId: string, { attendees, organizerId }: StoredEvent): boolean {
    const guest = attendees.find(attendee => attendee.userId === userId);
    return guest?.responseStatus === 'needsAction'
      ? friendships.hearsFrom(userId, organizerId)
      : !friendships.hasBlocked(userId, organizerId);
  }

  function notify(userIds: readonly string[], event: StoredEvent, heading: string): void {
    const extras = { type: 'schedule', eventId: event.id };
    for (const userId of userIds.filter(id => isToHear(id, event))) {
      context.push.notify(userId, { title: heading, content: event.title, extras });
    }
  }

  function tell(userIds: readonly string[], event: StoredEvent, deed: string, part = ''): void {
    const { organizerId, eventType } = event;
    const name = nameOf(context.accounts, organizerId);
    const heading = `${name}${deed}${EVENT_WORDS[eventType]}${part}`;
    notify(
      userIds.filter(id => id !== organizerId),
      event,
      heading,
    );
  }

  /** Answers a change, and tells those who were not invited before, or for another time. */
  function saved(event: StoredEvent, before?: StoredEvent, from = ''): Response {
    const newcomers = guestsOf(event).filter(id => !before || !takesPart(before, id));
    const untold = context.changes.run(() =>
      newcomers.filter(id => toldGuests.take(`${event.id} ${id}`)),
    );
    tell(untold, event, `邀请你参加${dayOfOne(event)}`);
    const series = event.parentEventId || event.id;
    if (before && !isSameTime(event, before) && toldChanges.take(series)) {
      const staying = guestsOf(event).filter(id => !newcomers.includes(id));
      tell(staying, event, `更改了${from || dayOfOne(before)}`, '时间');
    }
    return success(events.show(event));
  }

  function cancelled(event: StoredEvent, from = ''): Response {
    if (toldChanges.take(`${event.id} cancelled`)) {
      tell(guestsOf(event), event, `取消了${from || dayOfOne(event)}`);
    }
    return success();
  }

  function eventRoutes(api: Api): void {
    api.get('/schedules', ({ req, var: { account } }) => {
      const [from, to] = [asTime(req.query('startAt')), asTime(req.query('endAt'))];
      if (!from || !to) throw new Refusal('000400', '时间格式不正确');
      return success(series.inRange(account.id, Date.parse(from), Date.parse(to)).map(events.show));
    });
    api.post('/schedules', async request => {
      const body = await bodyOf(request);
      const event = events.changedBy(body, {
        ...events.blank(request.var.account.id),
        sourceConversationId: asText(body.sourceConversationId),
        sourceMessageIds: asTextList(body.sourceMessageIds).slice(0, MOST_SOURCES),
      });
      return saved(events.put(event));
    });
    api.get('/schedules/:id', ({ req, var: { account } }) =>
      success(events.show(events.toRead(req.param('id'), account.id))),
    );
    api.patch('/schedules/:id', async request => {
      const body = await bodyOf(request);
      const before = events.toChange(request.req.param('id'), request.var.account.id);
      const version = nextVersion(before, body.version, '日程');
      const event = events.changedBy(body, { ...before, version });
      series.put(event);
      return saved(event, before);
    });
    api.post('/schedules/:id/cancel', async request => {
      const body = await bodyOf(request);
      const event = events.toChange(request.req.param('id'), request.var.account.id);
      series.put({
        ...event,
        status: 'cancelled',
        version: nextVersion(event, body.version, '日程'),
      });
      return cancelled(event);
    });
    api.put('/schedules/:id/reminder', async request => {
      const body = await bodyOf(request);
      const event = events.toChange(request.req.param('id'), request.var.account.id);
      const version = nextVersion(event, body.version, '日程');
      events.put({ ...event, version, reminder: reminderOf(body.minutesBefore) });
      return success();
    });
    api.put('/schedules/:id/response', async request => {
      const responseStatus = asOneOf((await bodyOf(request)).responseStatus, RESPONSES);
      if (!responseStatus) throw new Refusal('000400', '应答无效');
      const userId = request.var.account.id;
      const event = events.toAnswer(request.req.param('id'), userId);
      const attendee = event.attendees.find(candidate => candidate.userId === userId);
      if (attendee) attendee.responseStatus = responseStatus;
      else {
        event.attendees.push({ userId, responseStatus });
        // An editor that is open would write back a list without them.
        event.version += 1;
      }
      series.put(event);
      return success(events.show(event));
    });
  }

  function seriesRoutes(api: Api): void {
    api.patch('/schedules/:id/instances/:date', async request => {
      const body = await bodyOf(request);
      const master = events.toChange(request.req.param('id'), request.var.account.id);
      const before = series.exceptionOn(master, dateIn(master, request.req.param('date')));
      const next = { ...before, status: 'active' as const, version: before.version + 1 };
      return saved(events.put(events.changedBy(body, next)), before);
    });
    api.delete('/schedules/:id/instances/:date', ({ req, var: { account } }) => {
      const master = events.toChange(req.param('id'), account.id);
      const before = series.exceptionOn(master, dateIn(master, req.param('date')));
      return cancelled(events.put({ ...before, status: 'cancelled', version: before.version + 1 }));
    });
    api.patch('/schedules/:id/series', async request => {
      const body = await bodyOf(request);
      const master = events.toChange(request.req.param('id'), request.var.account.id);
      const version = nextVersion(master, body.version, '日程');
      const date = dateIn(master, body.instanceDate);
      const ended = endedBefore(master, date);
      // From its first day on it is the series itself, and its cards go on leading to it.
      if (ended.status === 'cancelled') {
        const whole = events.changedBy(body, { ...master, version });
        series.put(whole);
        return saved(whole, master);
      }
      const changed = events.changedBy(body, { ...master, id: context.nextId(), version: 1 });
      const successor = withRemainingCount(changed, ended, date);
      series.put(ended, successor);
      return saved(successor, occurrenceOn(master, date), `${dayName(date)}起的`);
    });
    api.delete('/schedules/:id/series', ({ req, var: { account } }) => {
      const master = events.toChange(req.param('id'), account.id);
      const date = dateIn(master, req.query('date'));
      series.put(endedBefore(master, date));
      return cancelled(master, `${dayName(date)}起的`);
    });
  }

  function remind(after: number, until: number): void {
    throughAll(context, events.ids(), id => {
      const event = events.get(id);
      if (event?.status !== 'active' || !event.reminder) return;
      const lead = event.reminder.minutesBefore * MINUTE;
      if (!series.beginsBetween(event, after + lead + 1, until + lead)) return;
      const coming = event.attendees.filter(({ responseStatus }) => responseStatus !== 'declined');
      const userIds = new Set([event.organizerId, ...coming.map(({ userId }) => userId)]);
      notify([...userIds], event, `${EVENT_WORDS[event.eventType]}提醒`);
    });
  }

  return {
    api(api) {
      eventRoutes(api);
      seriesRoutes(api);
    },
    seed({ people, hasHistory }) {
      if (hasHistory) seedSchedules(context, people);
    },
    stop: asTimePasses(context, remind),
  };
}

const dayName = (date: string) => `${monthOf(date).month}月${dayOf(date)}日`;

/** Which one of a series it is, by the day on which it stands in calendars: it may have been moved. */
const dayOfOne = (event: StoredEvent) => (event.isException ? `${dayName(dateOf(event))}的` : '');

const guestsOf = ({ attendees }: StoredEvent) => attendees.map(({ userId }) => userId);

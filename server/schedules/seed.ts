/** The team's calendar around today, on this machine's clock. */
import { addDays, localTime, toDateKeyFromDate } from '../../src/core/time/calendar';
import { deviceZone } from '../../src/core/time/timeZones';
import { buildRRuleString, type RecurrenceRule } from '../../src/schedules/recurrence/rule';
import { toOffsetISO } from '../../src/schedules/times';
import type { Account, Context } from '../context';
import { eventsOf, type StoredEvent } from './events';

type Plan = Partial<StoredEvent> & { guests?: string[]; rule?: RecurrenceRule };

export function seedSchedules(context: Context, people: readonly Account[]): void {
  const events = eventsOf(context);
  const team = people.slice(0, 4).map(({ id }) => id);
  const [zhang = '', li = '', wang = '', liu = ''] = team;

  function plan(organizerId: string, days: number, [from, to]: string[], more: Plan): void {
    const { guests = [], rule, ...facts } = more;
    const date = addDays(toDateKeyFromDate(context.now()), days);
    const startsAt = toOffsetISO(localTime(date, from));
    events.put({
      ...events.blank(organizerId),
      startsAt,
      endsAt: toOffsetISO(localTime(date, to)),
      timezone: deviceZone(),
      eventType: guests.length > 0 ? 'meeting' : 'schedule',
      attendees: guests.map(userId => ({
        userId,
        responseStatus: rule || userId === organizerId ? 'accepted' : 'needsAction',
      })),
      ...(rule && { isRecurring: true, recurrenceRule: buildRRuleString(rule, startsAt) }),
      ...facts,
    });
  }

  const mondayThreeWeeksAgo = 1 - new Date(context.now()).getDay() - 21;
  plan(zhang, mondayThreeWeeksAgo, ['09:30', '09:45'], {
    title: '每日站会',
    location: '研发区白板前',
    guests: team,
    rule: { frequency: 'WORKDAY' },
  });
  plan(zhang, mondayThreeWeeksAgo, ['14:00', '15:00'], {
    title: '产品周会',
    description: '同步上周进展，确定本周重点。',
    location: '三楼会议室',
    guests: team,
    rule: { frequency: 'WEEKLY' },
  });
  plan(li, -2, ['16:00', '17:00'], { title: '缺陷复盘', location: '小会议室', guests: [li, liu] });
  plan(zhang, 0, ['11:00', '11:30'], { title: '整理本周待办' });
  plan(wang, 1, ['10:30', '11:30'], {
    title: '首页改版设计评审',
    description: '请提前看一遍设计稿。',
    location: '小会议室',
    guests: [wang, zhang, li],
  });
  plan(zhang, 3, ['00:00', '23:59:59'], { title: '拜访客户', location: '杭州', allDay: true });
}

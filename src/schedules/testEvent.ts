import type { Fields } from '../core/read';
import { startingAt } from './recurrence/rule';
import { readEvent, type ScheduleEvent } from './schedule';

/** An hour in Shanghai, from Monday 3 March 2025 on unless said otherwise; a series with a `rule`. */
export function anEvent({ rule, ...fields }: Fields & { rule?: string } = {}): ScheduleEvent {
  const startsAt = String(fields.startsAt ?? '2025-03-03T09:00:00+08:00');
  const event = readEvent({
    id: 'series',
    title: '周会',
    timezone: 'Asia/Shanghai',
    startsAt,
    endsAt: new Date(Date.parse(startsAt) + 3_600_000).toISOString(),
    ...(rule && { isRecurring: true, recurrenceRule: startingAt(`RRULE:${rule}`, startsAt) }),
    ...fields,
  });
  if (!event) throw new Error('not an event');
  return event;
}

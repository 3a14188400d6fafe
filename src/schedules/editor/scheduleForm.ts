/** What the editor holds, and what it sends. Its dates and times are those of the device's clock. */
import {
  addDays,
  daysBetween,
  isDateKey,
  localTime,
  toClockTime,
  toDateKeyFromDate,
} from '../../core/time/calendar';
import { MINUTE } from '../../core/time/durations';
import { deviceZone } from '../../core/time/timeZones';
import { occurrenceOn } from '../recurrence/occurrence';
import { parseRRuleString } from '../recurrence/parseRule';
import { buildRRuleString, type RecurrenceRule, startingAt } from '../recurrence/rule';
import {
  asTime,
  type EventType,
  type ScheduleDraft,
  type ScheduleEvent,
  type SchedulePayload,
} from '../schedule';
import { getNearest30Minutes, toOffsetISO } from '../times';
import { DAILY, followStart } from './ruleChoices';

export interface Span {
  startDate: string;
  startTime: string;
  endDate: string;
  endTime: string;
}

export interface ScheduleForm extends Span {
  eventType: EventType;
  title: string;
  description: string;
  location: string;
  allDay: boolean;
  attendeeIds: readonly string[];
  reminderMinutes: number | undefined;
  repeats: boolean;
  /** Null while there is none, or the stored one can't be read. */
  rule: RecurrenceRule | null;
  /** Sent in place of `rule`, which may hold less, until the person chooses another. */
  storedRule: string;
}

export function formOfDraft(draft: ScheduleDraft, now: number): ScheduleForm {
  const start = readDraftTime(draft.startsAt) ?? getNearest30Minutes(now).getTime();
  return {
    ...spanOf(start, readDraftTime(draft.endsAt) ?? start + 60 * MINUTE),
    eventType: draft.eventType ?? 'schedule',
    title: draft.title ?? '',
    description: draft.description ?? '',
    location: draft.location ?? '',
    allDay: draft.allDay ?? false,
    attendeeIds: draft.attendeeUserIds ?? [],
    reminderMinutes: draft.reminderMinutes,
    repeats: false,
    rule: null,
    storedRule: '',
  };
}

/** Of a series, it shows the occurrence that was opened. */
export function formOfEvent(event: ScheduleEvent, instanceDate?: string): ScheduleForm {
  const { eventType, title, description, location, allDay, recurrenceRule: storedRule } = event;
  return {
    ...spanOfEvent(occurrenceOn(event, instanceDate)),
    eventType,
    title,
    description,
    location,
    allDay,
    storedRule,
    attendeeIds: event.attendees.map(({ userId }) => userId),
    reminderMinutes: event.reminder?.minutesBefore,
    repeats: storedRule !== '',
    rule: storedRule ? parseRRuleString(storedRule) : null,
  };
}

export const withRule = (rule: RecurrenceRule): Partial<ScheduleForm> => ({ rule, storedRule: '' });

export const withRepetition = (
  { rule }: ScheduleForm,
  repeats: boolean,
): Partial<ScheduleForm> => ({
  repeats,
  ...(repeats && !rule && withRule(DAILY)),
});

export function withTime(form: ScheduleForm, field: keyof Span, to: string): Partial<ScheduleForm> {
  if (field !== 'startDate') return { [field]: to };
  const { endDate, rule, storedRule } = form;
  return {
    startDate: to,
    endDate: endDate < to ? to : endDate,
    rule: rule && !storedRule ? followStart(rule, to) : rule,
  };
}

/** The form for the whole series: its own times, moved as the shown occurrence's were moved. */
export function forWholeSeries(form: ScheduleForm, event: ScheduleEvent, instanceDate?: string) {
  const [first, shown] = [spanOfEvent(event), spanOfEvent(occurrenceOn(event, instanceDate))];
  const date = (field: keyof Span) => addDays(first[field], daysBetween(shown[field], form[field]));
  const time = (field: keyof Span) => (form[field] === shown[field] ? first : form)[field];
  return {
    ...form,
    startDate: date('startDate'),
    startTime: time('startTime'),
    endDate: date('endDate'),
    endTime: time('endTime'),
  };
}

export function buildPayload(form: ScheduleForm): SchedulePayload {
  const { allDay, eventType, reminderMinutes } = form;
  const startsAt = toOffsetISO(localTime(form.startDate, allDay ? '00:00' : form.startTime));
  return {
    title: form.title.trim(),
    description: form.description.trim() || undefined,
    location: form.location.trim() || undefined,
    startsAt,
    endsAt: toOffsetISO(localTime(form.endDate, allDay ? '23:59:59' : form.endTime)),
    allDay,
    timezone: deviceZone(),
    eventType,
    attendeeUserIds: form.attendeeIds,
    reminderMinutes,
    recurrenceRule: ruleTextOf(form, startsAt),
  };
}

/** The first mistake, in words. */
export function validate({ title, startsAt, endsAt }: SchedulePayload): string | null {
  if (!title) return '请输入标题';
  return Date.parse(endsAt) > Date.parse(startsAt) ? null : '结束时间必须晚于开始时间';
}

function ruleTextOf({ repeats, rule, storedRule }: ScheduleForm, startsAt: string): string | null {
  if (!repeats) return null;
  if (!rule) return storedRule;
  return storedRule ? startingAt(storedRule, startsAt) : buildRRuleString(rule, startsAt);
}

const spanOfEvent = ({ startsAt, endsAt }: ScheduleEvent) =>
  spanOf(Date.parse(startsAt), Date.parse(endsAt));

const spanOf = (start: number, end: number): Span => ({
  startDate: toDateKeyFromDate(start),
  startTime: toClockTime(start),
  endDate: toDateKeyFromDate(end),
  endTime: toClockTime(end),
});

/** Without an offset it is a time of the device's clock, also when it is a bare date. */
function readDraftTime(text = ''): number | undefined {
  const time = asTime(isDateKey(text) ? `${text}T00:00` : String(text).replace(' ', 'T'));
  return time ? Date.parse(time) : undefined;
}

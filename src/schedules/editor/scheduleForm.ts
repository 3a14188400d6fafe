/**
 * What the editor holds. Times are those of the device's clock, like everywhere in the app; whole
 * days are those of the event's own zone, where they are not parts of two days.
 */
import { addDays, daysBetween, isDateKey } from '../../core/time/calendar';
import { HOUR, MINUTE } from '../../core/time/durations';
import { dateKeyIn, deviceZone, toWallTime } from '../../core/time/timeZones';
import { dateOf, onOtherDay } from '../recurrence/move';
import { occurrenceOn } from '../recurrence/occurrence';
import { parseRRuleString } from '../recurrence/parseRule';
import { endOfDay, type RecurrenceRule } from '../recurrence/rule';
import { asTime, type EventType, type ScheduleDraft, type ScheduleEvent } from '../schedule';
import { getNearest30Minutes, shownZone, toOffsetISO } from '../times';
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
  /** Runs past midnight only for beginning late: an end that fits into its first day is meant there. */
  isLate: boolean;
  attendeeIds: readonly string[];
  reminderMinutes: number | undefined;
  repeats: boolean;
  /** Null while there is none, or the stored one can't be read. */
  rule: RecurrenceRule | null;
  /** Sent in place of `rule`, which may hold less, until the person chooses another. */
  storedRule: string;
  /** None while an event is created. */
  edited?: Edited;
}

export interface Edited {
  event: ScheduleEvent;
  /** The occurrence that was opened; without one, the event itself. */
  shown: ScheduleEvent;
}

export function formOfDraft(draft: ScheduleDraft, now: number): ScheduleForm {
  const start = readDraftTime(draft.startsAt) ?? getNearest30Minutes(now).getTime();
  const end = readDraftTime(draft.endsAt) ?? start + 60 * MINUTE;
  const span = spanOf(start, end);
  return {
    ...span,
    isLate: isLate(span, end - start),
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
  const edited = { event, shown: occurrenceOn(event, instanceDate) };
  const { startsAt, endsAt } = edited.shown;
  const span = spanOfEvent(edited.shown);
  return {
    ...span,
    eventType,
    title,
    description,
    location,
    allDay,
    isLate: isLate(span, Date.parse(endsAt) - Date.parse(startsAt)),
    storedRule,
    edited,
    attendeeIds: event.attendees.map(({ userId }) => userId),
    reminderMinutes: event.reminder?.minutesBefore,
    repeats: storedRule !== '',
    rule: storedRule ? readStoredRule(edited, span.startDate) : null,
  };
}

export const placeLabel = ({ eventType }: Pick<ScheduleForm, 'eventType'>) =>
  eventType === 'meeting' ? '会议室' : '地点';

/** What an event's form says, by the names of its fields. */
export function wordsOf(form: ScheduleForm) {
  const { startDate, startTime, endDate, endTime, allDay, attendeeIds, reminderMinutes } = form;
  const invited = form.edited?.event.attendees ?? [];
  return {
    标题: form.title,
    时间: allDay
      ? `${startDate} - ${endDate} 全天`
      : `${startDate} ${startTime} - ${endDate} ${endTime}`,
    [placeLabel(form)]: form.location,
    描述: form.description,
    参与人: attendeeIds
      .map(id => invited.find(({ userId }) => userId === id)?.userName || id)
      .join('、'),
    提醒: reminderMinutes === undefined ? '' : `${reminderMinutes}分钟前`,
    重复: form.repeats ? '重复' : '不重复',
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

/** The span as a whole: of one person's start and another's end would come a third meeting. */
export function withTime(form: ScheduleForm, field: keyof Span, to: string): Partial<ScheduleForm> {
  const { startDate: from, startTime, endDate, endTime, rule, storedRule, edited } = form;
  const span = { startDate: from, startTime, endDate, endTime, [field]: to };
  if (field === 'endDate') return { ...span, isLate: false };
  if (field !== 'startDate') {
    const fitsInDay = form.isLate && span.endTime > span.startTime;
    return fitsInDay ? { ...span, endDate: from, isLate: false } : span;
  }
  const isStored = storedRule !== '' && edited;
  return {
    ...span,
    // It takes as many days as before.
    endDate: addDays(endDate, daysBetween(from, to)),
    rule: rule && (isStored ? readStoredRule(edited, to) : followStart(rule, { from, to })),
  };
}

export const withAllDay = (
  { isLate, startDate }: ScheduleForm,
  allDay: boolean,
): Partial<ScheduleForm> => ({
  allDay,
  ...(isLate && { endDate: addDays(startDate, allDay ? 0 : 1) }),
});

export const spanOfEvent = (event: ScheduleEvent) =>
  spanOf(Date.parse(event.startsAt), Date.parse(event.endsAt), shownZone(event));

const spanOf = (start: number, end: number, zone = deviceZone()): Span => ({
  startDate: dateKeyIn(start, zone),
  startTime: toClockTime(start, zone),
  endDate: dateKeyIn(end, zone),
  endTime: toClockTime(end, zone),
});

/** Whoever plans half a day and more has chosen both days. */
const isLate = ({ startDate, endDate }: Span, length: number) =>
  endDate > startDate && length < 12 * HOUR;

const toClockTime = (time: number, zone: string) =>
  new Date(toWallTime(time, zone)).toISOString().slice(11, 16);

/** Of the stored rule, what the picker can show, for a start on that day of the form's clock. */
function readStoredRule({ event, shown }: Edited, date: string): RecurrenceRule | null {
  const rule = parseRRuleString(
    onOtherDay(event.recurrenceRule, { from: dateOf(shown), to: date }),
  );
  // A series that was cut short ends there, whatever its rule says.
  const lastDay = event.recurrenceEndDate;
  if (!rule || !lastDay) return rule;
  const until = toOffsetISO(endOfDay(lastDay, event.timezone));
  return { ...rule, count: undefined, until };
}

/** Without an offset it is a time of the device's clock, also when it is a bare date. */
function readDraftTime(text = ''): number | undefined {
  const time = asTime(isDateKey(text) ? `${text}T00:00` : String(text).replace(' ', 'T'));
  return time ? Date.parse(time) : undefined;
}

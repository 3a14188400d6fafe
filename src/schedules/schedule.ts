/** Schedules and meetings as the server gives and takes them. Texts that it doesn't have are ''. */
import {
  asFields,
  asList,
  asNumber,
  asOneOf,
  asText,
  asTextList,
  asTexts,
  isFields,
} from '../core/read';
import { buildRRuleString, readRule } from './recurrence/rule';

export const EVENT_TYPES = ['schedule', 'meeting'] as const;
export type EventType = (typeof EVENT_TYPES)[number];
export const EVENT_WORDS: Record<EventType, string> = { schedule: '日程', meeting: '会议' };

export const RESPONSES = ['accepted', 'tentative', 'declined'] as const;
export type ScheduleResponse = (typeof RESPONSES)[number];

/** How far a change of one occurrence reaches. */
export type RecurringScope = 'thisOnly' | 'thisAndFollowing' | 'all';

export interface SchedulePayload {
  title: string;
  description?: string;
  location?: string;
  startsAt: string;
  endsAt: string;
  allDay: boolean;
  timezone: string;
  eventType: EventType;
  attendeeUserIds: readonly string[];
  reminderMinutes?: number;
  recurrenceRule: string | null;
  /** Of a changed series that had been cut short: its last day, or null when that holds no longer. */
  recurrenceEndDate?: string | null;
  /** Only of a new event. */
  sourceConversationId?: string;
  sourceMessageIds?: readonly string[];
}

/** What the editor is opened with for a new event. Its times may be unreadable. */
export type ScheduleDraft = Partial<
  Pick<SchedulePayload, 'title' | 'description' | 'location' | 'startsAt' | 'endsAt' | 'allDay'> &
    Pick<SchedulePayload, 'eventType' | 'attendeeUserIds' | 'reminderMinutes'>
>;

export type ScheduleEvent = NonNullable<ReturnType<typeof readEvent>>;
export type ScheduleAttendee = ReturnType<typeof readAttendee>;

/** Null without an id or a start: nothing could be shown of it. */
export function readEvent(value: unknown) {
  const event = asFields(value);
  const [id, startsAt] = [asText(event.id), asTime(event.startsAt)];
  if (!id || !startsAt) return null;
  const { recurrenceRule: rule } = event;
  const minutesBefore = asNumber(asFields(event.reminder).minutesBefore);
  return {
    ...asTexts(event, 'title', 'description', 'location', 'organizerId', 'organizerName'),
    ...asTexts(event, 'timezone', 'recurrenceEndDate', 'parentEventId', 'exceptionDate'),
    id,
    startsAt,
    endsAt: asTime(event.endsAt) ?? (isLate(event.endsAt) ? LATEST : startsAt),
    allDay: event.allDay === true,
    eventType: asOneOf(event.eventType, EVENT_TYPES) ?? 'schedule',
    status: asOneOf(event.status, ['active', 'cancelled']) ?? 'active',
    isRecurring: event.isRecurring === true,
    recurrenceRule: isFields(rule)
      ? buildRRuleString(readRule(rule), startsAt, asText(event.timezone))
      : (asText(rule) ?? ''),
    isException: event.isException === true,
    attendees: asList(event.attendees).map(readAttendee),
    reminder: minutesBefore === undefined ? undefined : { minutesBefore },
    version: asNumber(event.version) ?? 0,
    sourceMessageIds: asTextList(event.sourceMessageIds),
  };
}

export function readScheduleDraft(value: unknown): ScheduleDraft {
  const draft = asFields(value);
  return {
    ...asTexts(draft, 'title', 'description', 'location', 'startsAt', 'endsAt'),
    allDay: draft.allDay === true,
    eventType: asOneOf(draft.eventType, EVENT_TYPES),
    attendeeUserIds: asTextList(draft.attendeeUserIds),
    reminderMinutes: asNumber(draft.reminderMinutes),
  };
}

/**
 * An ISO text that names an instant of these centuries. What lasts for thousands of years would have
 * occurrences in years without four digits, which can't be written and read back.
 */
export function asTime(value: unknown): string | undefined {
  const text = asText(value) ?? '';
  return /^(19|20|21)\d\d-/.test(text) && !Number.isNaN(Date.parse(text)) ? text : undefined;
}

/** Some write "9999-12-31" for what has no end. */
const isLate = (value: unknown) => Date.parse(asText(value) ?? '') > Date.parse(LATEST);
const LATEST = '2199-12-31T00:00:00Z';

const readAttendee = (value: unknown) => ({
  ...asTexts(value, 'userId', 'userName'),
  responseStatus: asOneOf(asFields(value).responseStatus, RESPONSES) ?? ('needsAction' as const),
});

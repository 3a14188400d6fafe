/** What the editor sends. What the person left alone arrives as it was, in whatever zone. */
import { addDays, daysBetween } from '../../core/time/calendar';
import { deviceZone, toInstant, toWallTime } from '../../core/time/timeZones';
import {
  dateOf,
  isSameStart,
  movedDate,
  movedRule,
  namesSeveralDays,
  type Start,
} from '../recurrence/move';
import { movedTo } from '../recurrence/occurrence';
import { buildRRuleString, startingAt } from '../recurrence/rule';
import { nextStart, type Series, startsBetween } from '../recurrence/starts';
import type { SchedulePayload } from '../schedule';
import { shownZone, toOffsetISO } from '../times';
import { type Edited, type ScheduleForm, spanOfEvent } from './scheduleForm';

/** The event; of a series, the occurrence that was opened and those that follow it. */
export function buildPayload(form: ScheduleForm): SchedulePayload {
  const { allDay, eventType, reminderMinutes } = form;
  const times = timesOf(form);
  return {
    title: form.title.trim(),
    description: form.description.trim() || undefined,
    location: form.location.trim() || undefined,
    ...times,
    allDay,
    eventType,
    attendeeUserIds: form.attendeeIds,
    reminderMinutes,
    recurrenceRule: ruleTextOf(form, times),
    recurrenceEndDate: endDateOf(form, times),
  };
}

/** The whole series, moved as the occurrence that was opened; without a rule, that one alone. */
export function forWholeSeries(payload: SchedulePayload, form: ScheduleForm): SchedulePayload {
  const { edited, storedRule } = form;
  const { recurrenceRule } = payload;
  if (!recurrenceRule || !edited || edited.event === edited.shown) return payload;
  const { event, shown } = edited;
  if (storedRule && isSameStart(payload, shown)) {
    return { ...movedTo(payload, Date.parse(event.startsAt)), recurrenceRule: storedRule };
  }
  const series = movedTo(payload, firstStart({ ...payload, recurrenceRule }, edited));
  return { ...series, recurrenceRule: startingAt(recurrenceRule, series.startsAt) };
}

/** Whether what was opened by the date of an occurrence is now known by another. */
export const hasOtherDate = (form: ScheduleForm, opened: string | undefined): boolean =>
  form.repeats && opened !== undefined && dateOf(buildPayload(form)) !== opened;

/** The first mistake, in words. */
export function validate({ title, startsAt, endsAt }: SchedulePayload): string | null {
  if (!title) return '请输入标题';
  return Date.parse(endsAt) > Date.parse(startsAt) ? null : '结束时间必须晚于开始时间';
}

/** A start that its rule leaves out would vanish, while all others stay where they were. */
export function validateRule(payload: SchedulePayload, form: ScheduleForm): string | null {
  const { recurrenceRule } = payload;
  const { edited, storedRule } = form;
  if (!recurrenceRule) return null;
  if (storedRule && edited) {
    const { event, shown } = edited;
    if (isSameStart(payload, shown)) return null;
    const isOtherDay = event !== shown && dateOf(payload) !== dateOf(shown);
    if (isOtherDay && namesSeveralDays(storedRule)) {
      return '重复规则包含多个日期，不能一起改到另一天，请修改重复规则';
    }
  }
  return takesPlaceAtStart({ ...payload, recurrenceRule })
    ? null
    : '开始日期不在重复规则内，请修改日期或重复规则';
}

function takesPlaceAtStart(series: Series): boolean {
  const start = Date.parse(series.startsAt);
  try {
    return startsBetween(series, start, start).length > 0;
  } catch {
    // What is wrong with such a rule, the server says.
    return true;
  }
}

function timesOf(form: ScheduleForm) {
  const { allDay, repeats, storedRule, edited } = form;
  const kept = edited?.shown.allDay === allDay ? edited.shown : undefined;
  const clock = kept ? shownZone(kept) : deviceZone();
  const shown = kept && spanOfEvent(kept);
  const at = (date: string, time: string) =>
    toOffsetISO(toInstant(Date.parse(`${date}T${time}Z`), clock));
  const isStartKept = shown?.startDate === form.startDate && shown.startTime === form.startTime;
  const isEndKept = shown?.endDate === form.endDate && shown.endTime === form.endTime;
  const hasChosenRule = repeats && !storedRule;
  return {
    startsAt:
      kept && isStartKept
        ? toOffsetISO(kept.startsAt)
        : at(form.startDate, allDay ? '00:00' : form.startTime),
    endsAt:
      kept && isEndKept
        ? toOffsetISO(kept.endsAt)
        : at(form.endDate, allDay ? '23:59:59' : form.endTime),
    // The days of a rule that was chosen here are those of the form's clock.
    timezone: kept && !hasChosenRule ? kept.timezone || deviceZone() : clock,
  };
}

function ruleTextOf(form: ScheduleForm, start: Start): string | null {
  const { repeats, rule, storedRule, edited } = form;
  if (!repeats) return null;
  if (!rule) return storedRule;
  return storedRule && edited
    ? movedRule(storedRule, edited.shown, start)
    : buildRRuleString(rule, start.startsAt, start.timezone);
}

function endDateOf({ repeats, storedRule, edited }: ScheduleForm, start: Start) {
  const end = edited?.event.recurrenceEndDate;
  if (!edited || !end || !repeats) return undefined;
  return storedRule ? addDays(end, daysBetween(dateOf(edited.shown), dateOf(start))) : null;
}

function firstStart(moved: Series, { event, shown }: Edited): number {
  const { recurrenceRule, timezone } = moved;
  const move = { from: dateOf(shown), to: dateOf(moved) };
  const sinceMidnight = toWallTime(Date.parse(moved.startsAt), timezone) - Date.parse(move.to);
  const date = movedDate(recurrenceRule, dateOf(event), move);
  const start = toInstant(Date.parse(date) + sinceMidnight, timezone);
  // A rule that was chosen for a later occurrence may leave out the first one's day.
  const startsAt = toOffsetISO(start);
  const series = { startsAt, timezone, recurrenceRule: startingAt(recurrenceRule, startsAt) };
  return nextStart(series, start) ?? start;
}

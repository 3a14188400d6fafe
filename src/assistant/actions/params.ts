/** Lenient readers for what the agent has chosen. */
import { RefusedError } from '../../core/errors';
import { asNumber, asOneOf } from '../../core/read';
import { formatLocalTime, parseLocalTime } from '../localTimes';

/** The first of the values that is a text with something in it, trimmed; else ''. */
export const stringParam = (...values: unknown[]): string =>
  values.map(value => (typeof value === 'string' ? value.trim() : '')).find(Boolean) ?? '';

export const stringList = (value: unknown): string[] =>
  [value]
    .flat()
    .map(item => stringParam(item))
    .filter(Boolean);

/** Without the value the action fails with this sentence. */
export function needed<Value>(value: Value | undefined, complaint: string): Value {
  if (value === undefined || value === '') throw new RefusedError(complaint);
  return value;
}

const PRIORITY_WORDS = ['none', 'low', 'medium', 'high'];

export const normalizePriority = (value: unknown): number =>
  asOneOf(asNumber(value), [0, 1, 2, 3]) ??
  Math.max(0, PRIORITY_WORDS.indexOf(stringParam(value).toLowerCase()));

/** In the form of a task's times; nothing for what names none, such as "待定". */
export function normalizeDateTime(value: unknown): string | undefined {
  const time = parseLocalTime(value);
  return time === undefined ? undefined : formatLocalTime(time);
}

/** The person has confirmed these times: those that can't be read are not left out unsaid. */
export function withUnreadableTimes(summary: string, times: readonly unknown[]): string {
  const unreadable = stringList(times).filter(time => !normalizeDateTime(time));
  return unreadable.length > 0 ? `${summary}，未能识别时间“${unreadable.join('”“')}”` : summary;
}

/** Epoch milliseconds of a moment that is still to come. */
export function normalizeTimestamp(value: unknown): number {
  const time = typeof value === 'number' ? new Date(value).getTime() : parseLocalTime(value);
  if (!time || time <= Date.now()) throw new RefusedError('AI 没有给出有效的提醒时间，请重试');
  return time;
}

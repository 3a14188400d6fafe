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

/** In the form of a task's times. The person has confirmed it, so it is not left out unsaid. */
export function normalizeDateTime(value: unknown): string | undefined {
  if (!stringParam(value)) return undefined;
  return formatLocalTime(needed(parseLocalTime(value), `无法识别 AI 给出的时间“${value}”，请重试`));
}

/** Epoch milliseconds of a moment that is still to come. */
export function normalizeTimestamp(value: unknown): number {
  const time = typeof value === 'number' ? new Date(value).getTime() : parseLocalTime(value);
  if (!time || time <= Date.now()) throw new RefusedError('AI 没有给出有效的提醒时间，请重试');
  return time;
}

/** What the screens make of a task as the server describes it. */
import { parseOrNothing } from '../../core/json';
import { asFields, asList, asText } from '../../core/read';
import { onDeviceClock } from '../../core/time/beijingTime';
import type { TaskDetail } from './assistantApi';

export const TASK_STATUS_LABELS: ReadonlyMap<string, string> = new Map([
  ['queued', '排队中'],
  ['running', '执行中'],
  ['waiting_approval', '待授权'],
  ['waiting_input', '待回答'],
  ['completed', '已完成'],
  ['failed', '失败'],
  ['cancelled', '已取消'],
  ['interrupted', '已中断'],
]);

const WAITING = ['waiting_approval', 'waiting_input'];
export const ACTIVE_TASK_STATUSES = ['queued', 'running', ...WAITING];

export const canRetry = (status: string) => status === 'failed' || status === 'interrupted';

export function statusStyle(status: string) {
  if (WAITING.includes(status)) return 'warning';
  if (canRetry(status)) return 'danger';
  return status === 'completed' ? 'success' : 'accent';
}

export const formatTime = (time: string) => onDeviceClock(time).slice(0, 16);

export function formatSize(bytes: number): string {
  if (bytes < 1024) return `${bytes}B`;
  return bytes < 1024 ** 2
    ? `${(bytes / 1024).toFixed(1)}KB`
    : `${(bytes / 1024 ** 2).toFixed(1)}MB`;
}

export const parsePlan = (planJson: string): string[] =>
  asList(parseOrNothing(planJson)).flatMap(step => textOfStep(step) ?? []);

function textOfStep(step: unknown): string | undefined {
  if (typeof step === 'string') return asText(step);
  const { text, title } = asFields(step);
  return asText(text) ?? asText(title);
}

/** Only the last question can be open: the earlier ones have been answered. */
export function parseQuestion({ task, events }: TaskDetail) {
  const event = events.findLast(({ type }) => type === 'question');
  if (task.status !== 'waiting_input' || !event) return undefined;
  const { questionId, text } = asFields(parseOrNothing(event.detailJson));
  const id = asText(questionId);
  return id ? { id, text: asText(text) ?? event.title } : undefined;
}

/** A task's words, as one text or as title and description, and what makes a task valid. */
import { parseServerDateTime } from './taskTimes';

export const TASK_TITLE_MAX_LENGTH = 200;

export const joinTaskContent = (title: string, description = '') =>
  [title, description].filter(part => part.trim() !== '').join('\n');

/** The first line is the title; what of it is too long begins the description. */
export function splitTaskContent(text: string): { title: string; description: string } {
  const [first = '', ...others] = text.trim().split('\n');
  const line = first.trim();
  const wouldSplitPair = (line.codePointAt(TASK_TITLE_MAX_LENGTH - 1) ?? 0) > 0xffff;
  const cut = wouldSplitPair ? TASK_TITLE_MAX_LENGTH - 1 : TASK_TITLE_MAX_LENGTH;
  return { title: line.slice(0, cut), description: [line.slice(cut), ...others].join('\n').trim() };
}

export interface TaskFormValues {
  title: string;
  description: string;
  dueAt: string;
  remindAt: string;
}

export const REMINDER_NEEDS_DUE_TIME = '设置提醒前请先设置截止时间';

/** The first mistake, in words. */
export function validateTaskForm({ title, dueAt, remindAt }: TaskFormValues): string | null {
  if (!title.trim()) return '请输入任务内容';
  if (title.trim().length > TASK_TITLE_MAX_LENGTH) return '任务标题不能超过 200 个字符';
  if (!remindAt) return null;
  if (!dueAt) return REMINDER_NEEDS_DUE_TIME;
  const [due, reminder] = [parseServerDateTime(dueAt), parseServerDateTime(remindAt)];
  if (!due || !reminder) return '时间格式不正确';
  return reminder < due ? null : '提醒时间必须早于截止时间';
}

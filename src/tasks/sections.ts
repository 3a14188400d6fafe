import { localTime, toDateKeyFromDate } from '../core/time/calendar';
import { type Task, TaskStatus } from './task';
import { parseServerDateTime } from './taskTimes';

export interface TaskSection {
  kind: 'due' | 'completed';
  title: string;
  data: Task[];
}

const DUE_TITLES = ['已逾期', '今天', '即将截止', '无截止时间'] as const;

/** Hidden completed tasks leave their header, which shows them again. */
export function buildSections(
  tasks: readonly Task[],
  showsCompleted: boolean,
  today = toDateKeyFromDate(Date.now()),
): TaskSection[] {
  const open = buildDueSections(
    tasks.filter(({ status }) => status === TaskStatus.open),
    localTime(today),
  );
  const completed = tasks
    .filter(({ status }) => status === TaskStatus.completed)
    .sort((one, other) => completionOf(other) - completionOf(one));
  if (completed.length === 0) return open;
  return [
    ...open,
    { kind: 'completed', title: '已完成事项', data: showsCompleted ? completed : [] },
  ];
}

export function buildDueSections(tasks: readonly Task[], now = new Date()): TaskSection[] {
  const today = toDateKeyFromDate(now);
  return DUE_TITLES.flatMap((title): TaskSection[] => {
    const data = tasks.filter(task => dueTitleOf(task, today) === title);
    return data.length > 0 ? [{ kind: 'due', title, data }] : [];
  });
}

/** By days: what was due this morning is not overdue yet. */
function dueTitleOf({ dueAt }: Task, today: string): (typeof DUE_TITLES)[number] {
  const due = parseServerDateTime(dueAt);
  if (!due) return '无截止时间';
  const day = toDateKeyFromDate(due);
  if (day === today) return '今天';
  return day < today ? '已逾期' : '即将截止';
}

const completionOf = ({ completedAt }: Task) => parseServerDateTime(completedAt)?.getTime() ?? 0;

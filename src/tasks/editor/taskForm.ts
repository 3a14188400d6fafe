/** What the editor holds, and what it sends. */
import {
  PRIORITY_LABELS,
  readSource,
  type Task,
  type TaskDraft,
  type TaskPayload,
  type TaskUpdate,
  type TaskUser,
} from '../task';
import { joinTaskContent, splitTaskContent, type TaskFormValues } from '../taskText';
import { parseServerDateTime } from '../taskTimes';

export interface TaskForm extends TaskFormValues {
  /** Simple entry is one text, `content`; full entry has title and description instead. */
  isSimple: boolean;
  content: string;
  assignee: TaskUser;
  followers: readonly TaskUser[];
  priority: number;
}

export function formOfTask(task: Task): TaskForm {
  const { title, description, assignee, followers, priority, dueAt, remindAt } = task;
  const fields = { title, description, assignee, followers, priority, dueAt, remindAt };
  return { ...fields, isSimple: false, content: '' };
}

/** What a task's form says, by the names of its fields. */
export const wordsOf = (form: TaskForm) => ({
  任务标题: form.title,
  描述: form.description,
  指派给: form.assignee.name,
  截止时间: form.dueAt,
  提醒时间: form.remindAt,
  关注人: form.followers.map(({ name }) => name).join('、'),
  优先级: PRIORITY_LABELS[form.priority] ?? '',
});

/** A draft names its followers by id: those who are not among the known people are left out. */
export function formOfDraft(
  draft: TaskDraft,
  self: TaskUser,
  known: readonly TaskUser[],
): TaskForm {
  const { title = '', description = '', priority = 0, dueAt = '', remindAt = '' } = draft;
  const followers = [...new Set(draft.followerIds)].flatMap(
    id => known.find(({ userId }) => userId === id && id !== self.userId) ?? [],
  );
  const fields = { title, description, assignee: self, followers, priority, dueAt, remindAt };
  return { ...fields, isSimple: true, content: joinTaskContent(title, description) };
}

export const toggleMode = (form: TaskForm): Partial<TaskForm> =>
  form.isSimple
    ? { isSimple: false, ...splitTaskContent(form.content) }
    : { isSimple: true, content: joinTaskContent(form.title, form.description) };

/** A reminder needs a later due time: without one it goes, since simple entry doesn't show it. */
export function withDueTime({ remindAt }: TaskForm, dueAt: string): Partial<TaskForm> {
  const [due, reminder] = [parseServerDateTime(dueAt), parseServerDateTime(remindAt)];
  const isTooLate = !dueAt || (due && reminder && reminder >= due);
  return { dueAt, remindAt: isTooLate ? '' : remindAt };
}

export function valuesOf(form: TaskForm): TaskFormValues {
  const { title, description } = form.isSimple ? splitTaskContent(form.content) : form;
  const { dueAt, remindAt } = form;
  return { title: title.trim(), description: description.trim(), dueAt, remindAt };
}

export const creationOf = (form: TaskForm, draft: TaskDraft, ownId: string): TaskPayload => ({
  ...readSource(draft),
  ...payloadOf(form, ownId),
});

export const updateOf = (form: TaskForm, { version }: Task, ownId: string): TaskUpdate => ({
  ...payloadOf(form, ownId),
  version,
  ...(!form.dueAt && { clearDueAt: true }),
  ...(!form.remindAt && { clearRemindAt: true }),
});

function payloadOf(form: TaskForm, ownId: string): TaskPayload {
  const { dueAt, remindAt, ...words } = valuesOf(form);
  const assigneeId = form.assignee.userId;
  return {
    ...words,
    assigneeId,
    followerIds: form.followers
      .map(({ userId }) => userId)
      .filter(id => id !== assigneeId && id !== ownId),
    priority: form.priority,
    dueAt: dueAt || undefined,
    remindAt: remindAt || undefined,
  };
}

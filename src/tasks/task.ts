/** Tasks as the server gives and takes them. Their times are texts of `taskTimes.ts`, or ''. */
import { extractPureUserId } from '../core/ids';
import { parseOrNothing } from '../core/json';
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

/** A number in pushes and lists, a text in links: both name the same task. */
export type TaskId = string | number;

export const TASK_VIEWS = ['assigned', 'created', 'following', 'completed'] as const;
export type TaskView = (typeof TASK_VIEWS)[number];

export const TaskStatus = { open: 0, completed: 1 } as const;

/** By the priority's number, which does not rise with urgency: 0 is the default. */
export const PRIORITY_LABELS = ['普通', '低', '高', '紧急'] as const;

export interface TaskUser {
  userId: string;
  name: string;
  avatar?: string;
}

/** The message that a task was made from. */
export interface TaskSource {
  sourceType?: string;
  /** As the task's creator knows the conversation. */
  sourceConversationId?: string;
  sourceMessageId?: string;
  /** JSON, written by the chat. */
  sourceSnapshot?: string;
}

export interface TaskPayload extends TaskSource {
  title: string;
  description?: string;
  assigneeId?: string;
  followerIds?: readonly string[];
  priority?: number;
  dueAt?: string;
  remindAt?: string;
}

/** What it leaves out stays as it is, so a time is removed by a flag. */
export interface TaskUpdate extends Partial<TaskPayload> {
  version: number;
  clearDueAt?: true;
  clearRemindAt?: true;
}

/** What the editor is opened with for a new task. */
export type TaskDraft = Partial<Omit<TaskPayload, 'assigneeId'>>;

export type Task = ReturnType<typeof readTask>;
export type TaskSubtask = ReturnType<typeof readSubtask>;
export type TaskComment = ReturnType<typeof readComment>;

export function readTask(value: unknown) {
  const task = asFields(value);
  return {
    ...asTexts(task, 'id', 'title', 'description', 'dueAt', 'remindAt', 'completedAt'),
    ...readSource(task),
    status: asNumber(task.status) ?? TaskStatus.open,
    priority: readPriority(task.priority),
    version: asNumber(task.version) ?? 0,
    creator: readUser(task.creator),
    assignee: readUser(task.assignee),
    followers: asList(task.followers).map(readUser),
    subtasks: asList(task.subtasks).map(readSubtask),
    commentCount: asNumber(task.commentCount) ?? 0,
  };
}

export const readComment = (value: unknown) => ({
  ...asTexts(value, 'id', 'content'),
  user: readUser(asFields(value).user),
});

export const readTaskDraft = (value: unknown): TaskDraft | undefined =>
  isFields(value)
    ? {
        ...asTexts(value, 'title', 'description', 'dueAt', 'remindAt'),
        ...readSource(value),
        priority: readPriority(value.priority),
        followerIds: asTextList(value.followerIds),
      }
    : undefined;

export function readSource(value: unknown): TaskSource {
  const fields = asFields(value);
  return {
    sourceType: asText(fields.sourceType),
    sourceConversationId: asText(fields.sourceConversationId),
    sourceMessageId: asText(fields.sourceMessageId),
    sourceSnapshot: asText(fields.sourceSnapshot),
  };
}

/**
 * Where this person finds the task's message; nowhere when it was said between two others. `groups`
 * are the person's own: what an older phone's assistant has made has no snapshot.
 */
export function sourceRoomOf(
  task: TaskSource & Pick<Task, 'creator'>,
  ownId: string,
  groups: readonly { id: string }[],
) {
  const { sourceType, sourceConversationId: id, sourceMessageId, sourceSnapshot = '' } = task;
  if (sourceType !== 'message' || !id || !sourceMessageId) return undefined;
  const snapshot = asFields(parseOrNothing(sourceSnapshot));
  const isGroup = (snapshot.isGroup ?? groups.some(group => group.id === id)) === true;
  const room = { name: '来源消息', isGroup, scrollToMessageId: sourceMessageId };
  if (isGroup || task.creator.userId === ownId) return { ...room, sessionId: id };
  return extractPureUserId(id) === ownId ? { ...room, sessionId: task.creator.userId } : undefined;
}

const readPriority = (value: unknown): number => asOneOf(asNumber(value), [1, 2, 3]) ?? 0;

const readUser = (value: unknown): TaskUser => asTexts(value, 'userId', 'name', 'avatar');

const readSubtask = (value: unknown) => ({
  ...asTexts(value, 'id', 'title'),
  completed: asNumber(asFields(value).completed) ?? 0,
});

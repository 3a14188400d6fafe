/** Tasks as they are kept, and who may do what with one. */
import { asNumber, asOneOf, asText, type Fields } from '../../src/core/read';
import { type TaskSource, TaskStatus, type TaskView } from '../../src/tasks/task';
import { validateTaskForm } from '../../src/tasks/taskText';
import { parseServerDateTime } from '../../src/tasks/taskTimes';
import type { Context } from '../context';
import { shared } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { findPerson, nameOf, peopleNamed } from '../people/people';
import { dailyAllowance } from '../records/allowance';
import { collection } from '../records/collection';
import { refuseTooLong } from '../records/listed';
import { Refusal } from '../replies';

export interface StoredTask extends TaskSource {
  id: string;
  version: number;
  status: number;
  title: string;
  description: string;
  priority: number;
  /** On this machine's clock, or ''. */
  dueAt: string;
  remindAt: string;
  completedAt: string;
  creatorId: string;
  assigneeId: string;
  /** It came from somebody who was a stranger then, and the assignee has not touched it. */
  isUnasked?: boolean;
  followerIds: string[];
  subtasks: { id: string; title: string; completed: number }[];
  comments: { id: string; userId: string; content: string }[];
}

/** What one person may put into the list of the same other. */
const DAILY_ASSIGNMENTS = 100;

/** Without its people and their comments. A page of a list has twenty. */
const LARGEST_TASK = 30_000;

/** The task, unless it has grown too long for the lists that it stands in. */
export function checkedSize(task: StoredTask): StoredTask {
  const { comments: _, followerIds: __, ...listed } = task;
  refuseTooLong(listed, LARGEST_TASK);
  return task;
}

export const tasksOf = shared((context: Context) => {
  const { database, accounts } = context;
  const records = collection<StoredTask>(database, 'tasks', { owner: 'creatorId' });
  // Not the service's long ids: a push carries a task's id as a plain number.
  database.exec('CREATE TABLE IF NOT EXISTS task_ids (id INTEGER PRIMARY KEY AUTOINCREMENT)');
  const assignments = dailyAllowance(context, 'task_assignments', DAILY_ASSIGNMENTS);
  const newId = database.prepare('INSERT INTO task_ids DEFAULT VALUES');

  const showUser = (userId: string) => ({
    userId,
    name: nameOf(accounts, userId),
    avatar: findPerson(accounts, userId)?.avatar,
  });

  /** Strangers are not told that it exists. */
  function toRead(id: string, userId: string): StoredTask {
    const task = records.get(id);
    if (task && takesPart(task, userId)) return task;
    throw new Refusal('000404', '任务不存在或不可见');
  }

  return {
    ...records,
    toRead,

    toChange(id: string, userId: string): StoredTask {
      const task = toRead(id, userId);
      if (!mayAct(task, userId)) throw new Refusal('000403', '只有创建人和负责人可以修改任务');
      return task;
    },

    /** Not kept before it is put. */
    blank: (creatorId: string): StoredTask => ({
      id: String(newId.run().lastInsertRowid),
      version: 1,
      status: TaskStatus.open,
      title: '',
      description: '',
      priority: 0,
      dueAt: '',
      remindAt: '',
      completedAt: '',
      creatorId,
      assigneeId: creatorId,
      followerIds: [],
      subtasks: [],
      comments: [],
    }),

    /** What a request leaves out stays as it is. */
    changedBy(userId: string, body: Fields, task: StoredTask): StoredTask {
      const text = (value: unknown, kept: string) => (typeof value === 'string' ? value : kept);
      const [named] = peopleNamed(accounts, [body.assigneeId]);
      const wanted = asText(body.assigneeId) ?? task.assigneeId;
      if (!named && wanted !== task.assigneeId) throw new Refusal('000400', '所选成员不能负责任务');
      const assigneeId = named ?? task.assigneeId;
      const followerIds = peopleNamed(accounts, body.followerIds ?? task.followerIds);
      const newcomers = [assigneeId, ...followerIds].filter(id => !takesPart(task, id));
      friendshipsOf(context).refuseWhoIsBlocked(userId, newcomers);
      for (const id of newcomers) {
        if (id === userId || assignments.take(`${userId} ${id}`)) continue;
        throw new Refusal('000429', `今天分配给${nameOf(accounts, id)}的任务过多，请明天再试`);
      }
      const changed = {
        ...task,
        title: text(body.title, task.title).trim(),
        description: text(body.description, task.description),
        priority: asOneOf(asNumber(body.priority), [0, 1, 2, 3]) ?? task.priority,
        dueAt: body.clearDueAt === true ? '' : (asText(body.dueAt) ?? task.dueAt),
        remindAt: body.clearRemindAt === true ? '' : (asText(body.remindAt) ?? task.remindAt),
        assigneeId,
        followerIds: followerIds.filter(id => id !== assigneeId),
      };
      const isDueUnreadable = changed.dueAt && !parseServerDateTime(changed.dueAt);
      const mistake = isDueUnreadable ? '时间格式不正确' : validateTaskForm(changed);
      if (mistake) throw new Refusal('000400', mistake);
      return checkedSize(changed);
    },

    /** Open ones first, the most pressing at the top; then what was completed last. */
    inView: (view: TaskView, userId: string): StoredTask[] =>
      records
        .find(task => VIEWS[view](task, userId), userId)
        .reverse()
        .sort(
          (one, other) =>
            one.status - other.status ||
            other.completedAt.localeCompare(one.completedAt) ||
            dueOf(one) - dueOf(other),
        ),

    show: ({
      creatorId,
      assigneeId,
      followerIds,
      comments,
      isUnasked: _,
      ...task
    }: StoredTask) => ({
      ...task,
      id: Number(task.id),
      dueAt: task.dueAt || null,
      remindAt: task.remindAt || null,
      completedAt: task.completedAt || null,
      creator: showUser(creatorId),
      assignee: showUser(assigneeId),
      followers: followerIds.map(showUser),
      commentCount: comments.length,
    }),

    showComments: ({ comments }: StoredTask) =>
      comments.map(({ userId, ...comment }) => ({ ...comment, user: showUser(userId) })),
  };
});

const mayAct = ({ creatorId, assigneeId }: StoredTask, userId: string) =>
  userId === creatorId || userId === assigneeId;

const takesPart = (task: StoredTask, userId: string) =>
  mayAct(task, userId) || task.followerIds.includes(userId);

const VIEWS: Record<TaskView, (task: StoredTask, userId: string) => boolean> = {
  assigned: (task, userId) => task.assigneeId === userId,
  created: (task, userId) => task.creatorId === userId,
  following: (task, userId) => task.followerIds.includes(userId),
  completed: (task, userId) => task.status === TaskStatus.completed && mayAct(task, userId),
};

const dueOf = ({ dueAt }: StoredTask) =>
  parseServerDateTime(dueAt)?.getTime() ?? Number.MAX_SAFE_INTEGER;

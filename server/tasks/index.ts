/** Tasks belong to the people who take part in them, whatever company those are in. */
import { asOneOf, asText, type Fields } from '../../src/core/read';
import { readSource, TASK_VIEWS, TaskStatus } from '../../src/tasks/task';
import { formatServerDateTime, parseServerDateTime } from '../../src/tasks/taskTimes';
import type { Account, Api, Context } from '../context';
import type { Feature } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { dailyAllowance } from '../records/allowance';
import { pageOf } from '../records/paging';
import { nextVersion } from '../records/versions';
import { bodyOf, Refusal, success } from '../replies';
import { asTimePasses, throughAll } from '../ticking';
import { seedTasks } from './seed';
import { checkedSize, type StoredTask, tasksOf } from './tasks';

export function tasks(context: Context): Feature {
  const store = tasksOf(context);
  const friendships = friendshipsOf(context);
  /** Taken back and assigned again, it is the same task. */
  const toldAssignees = dailyAllowance(context, 'task_assignees', 1);

  /** Whoever has blocked the one it comes from keeps the task, and hears nothing of it. */
  function notify(task: StoredTask, heading: string, from: string): void {
    const { id, title, assigneeId, isUnasked } = task;
    const isStrangers = isUnasked && !friendships.hearsFrom(assigneeId, from);
    if (isStrangers || friendships.hasBlocked(assigneeId, from)) return;
    const extras = { type: 'task', taskId: id };
    context.push.notify(assigneeId, { title: heading, content: title, extras });
  }

  function save(task: StoredTask, formerAssignee: string, by: Account) {
    const { id, assigneeId } = task;
    const isNews = assigneeId !== formerAssignee && assigneeId !== by.id;
    if (isNews) task.isUnasked = !friendships.hearsFrom(assigneeId, by.id);
    else if (assigneeId === by.id) task.isUnasked = false;
    store.put(task);
    if (isNews && toldAssignees.take(`${id} ${assigneeId}`)) {
      notify(task, `${by.nickname}给你指派了任务`, by.id);
    }
    return success(store.show(task));
  }

  function taskRoutes(api: Api): void {
    api.post('/task/page', async request => {
      const body = await bodyOf(request);
      const view = asOneOf(body.view, TASK_VIEWS) ?? 'assigned';
      const page = pageOf(store.inView(view, request.var.account.id), body);
      return success({ ...page, data: page.data.map(store.show) });
    });
    api.post('/task', async request => {
      const [body, { account }] = [await bodyOf(request), request.var];
      const blank = { ...store.blank(account.id), ...readSource(body) };
      const task = store.changedBy(account.id, body, blank);
      return save(task, account.id, account);
    });
    api.get('/task/:id', ({ req, var: { account } }) =>
      success(store.show(store.toRead(req.param('id'), account.id))),
    );
    api.put('/task/:id', async request => {
      const [body, { account }] = [await bodyOf(request), request.var];
      const task = store.toChange(request.req.param('id'), account.id);
      const version = nextVersion(task, body.version, '任务');
      return save(
        { ...store.changedBy(account.id, body, task), version },
        task.assigneeId,
        account,
      );
    });
    api.delete('/task/:id', ({ req, var: { account } }) => {
      const task = store.toRead(req.param('id'), account.id);
      if (task.creatorId !== account.id) throw new Refusal('000403', '只有创建人可以删除任务');
      store.remove(task.id);
      return success();
    });
    api.post('/task/:id/:step{complete|reopen}', ({ req, var: { account } }) => {
      const task = store.toChange(req.param('id'), account.id);
      const isDone = req.param('step') === 'complete';
      store.put({
        ...task,
        version: nextVersion(task, req.query('version'), '任务'),
        status: isDone ? TaskStatus.completed : TaskStatus.open,
        completedAt: isDone ? formatServerDateTime(context.now()) : '',
      });
      return success();
    });
    // Pushes are not kept here, so there is nothing to mark.
    api.post('/task/notifications/:id/read', () => success());
  }

  /** They leave the version alone: no editor holds a copy of them that it could write back. */
  function partRoutes(api: Api): void {
    api.post('/task/:id/subtasks', async request => {
      const title = wordsIn(await bodyOf(request), 'title');
      const task = store.toChange(request.req.param('id'), request.var.account.id);
      task.subtasks.push({ id: context.nextId(), title, completed: 0 });
      store.put(checkedSize(task));
      return success();
    });
    api.put('/task/:id/subtasks/:part', async request => {
      const body = await bodyOf(request);
      const task = store.toChange(request.req.param('id'), request.var.account.id);
      const subtask = partOf(task.subtasks, request.req.param('part'));
      if ('title' in body) subtask.title = wordsIn(body, 'title');
      if ('completed' in body) subtask.completed = body.completed ? 1 : 0;
      store.put(checkedSize(task));
      return success();
    });
    api.delete('/task/:id/subtasks/:part', ({ req, var: { account } }) => {
      const task = store.toChange(req.param('id'), account.id);
      const subtask = partOf(task.subtasks, req.param('part'));
      store.put({ ...task, subtasks: task.subtasks.filter(other => other !== subtask) });
      return success();
    });

    api.get('/task/:id/comments', ({ req, var: { account } }) =>
      success(store.showComments(store.toRead(req.param('id'), account.id))),
    );
    api.post('/task/:id/comments', async request => {
      const content = wordsIn(await bodyOf(request), 'content');
      const userId = request.var.account.id;
      const task = store.toRead(request.req.param('id'), userId);
      task.comments.push({ id: context.nextId(), userId, content });
      store.put(task);
      return success();
    });
    api.delete('/task/:id/comments/:part', ({ req, var: { account } }) => {
      const task = store.toRead(req.param('id'), account.id);
      const comment = partOf(task.comments, req.param('part'));
      if (![comment.userId, task.creatorId].includes(account.id)) {
        throw new Refusal('000403', '只能删除自己的评论');
      }
      store.put({ ...task, comments: task.comments.filter(other => other !== comment) });
      return success();
    });
  }

  return {
    api(api) {
      taskRoutes(api);
      partRoutes(api);
    },
    seed({ people, hasHistory }) {
      if (hasHistory) seedTasks(context, people);
    },
    stop: asTimePasses(context, (after, until) => {
      throughAll(context, store.ids(), id => {
        const task = store.get(id);
        if (task?.status !== TaskStatus.open) return;
        const time = parseServerDateTime(task.remindAt)?.getTime() ?? 0;
        if (time > after && time <= until) notify(task, '任务提醒', task.creatorId);
      });
    }),
  };
}

function wordsIn(body: Fields, name: string): string {
  const words = asText(body[name])?.trim();
  if (!words) throw new Refusal('000400', '内容不能为空');
  return words;
}

function partOf<Part extends { id: string }>(parts: readonly Part[], id: string): Part {
  const part = parts.find(candidate => candidate.id === id);
  if (!part) throw new Refusal('000404', '内容不存在或已被删除');
  return part;
}

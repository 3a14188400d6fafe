import { RefusedError } from '../../core/errors';
import { taskReminderSource } from '../../core/messages/taskReminder';
import { asFields, asList } from '../../core/read';
import type { Task, TaskUpdate } from '../../tasks/task';
import { taskApi } from '../../tasks/taskApi';
import type { AssistantAction, AssistantActionResult } from './action';
import {
  changeTasks,
  copyContent,
  createLocalReminder,
  inTurn,
  type Operation,
  type Operations,
} from './effects';
import { needed, normalizeDateTime, stringParam } from './params';

const onTask =
  (run: (action: AssistantAction, task: Task) => Promise<AssistantActionResult>): Operation =>
  (action, { contextData }) =>
    run(action, needed(contextData.task, '请先打开要操作的任务'));

const copy = onTask(action => copyContent(action, '已复制内容', 'summary', 'statusUpdate'));

export const taskOperations: Operations = {
  'task.summarize_progress': copy,
  'task.risk_analysis': copy,
  'task.extract_dependencies': copy,
  'task.generate_status_update': copy,

  'task.split_subtasks': onTask(async ({ params }, { id }) => {
    const titles = asList(params.subtasks)
      .map(entry => stringParam(entry, asFields(entry).title))
      .filter(Boolean);
    if (titles.length === 0) throw new RefusedError('AI 没有给出可创建的子任务');
    await changeTasks(() => inTurn(titles, title => taskApi.createSubtask(id, title)));
    return { summary: `已创建 ${titles.length} 个子任务`, detail: titles.join('、') };
  }),

  'task.update_due_date': onTask(async ({ params }, { id }) => {
    const dueAt = needed(normalizeDateTime(params.dueAt), 'AI 没有给出有效的截止时间');
    const { clearRemindAt } = await update(id, ({ remindAt }) => ({
      dueAt,
      // The server refuses a reminder that doesn't come before the due time.
      ...((normalizeDateTime(remindAt) ?? '') >= dueAt && { clearRemindAt: true }),
    }));
    const summary = clearRemindAt ? '已修改截止时间，已取消提醒' : '已修改截止时间';
    return { summary, detail: `新截止时间：${dueAt}` };
  }),

  'task.assign_owner': onTask(async ({ params }, { id }) => {
    const assigneeId = needed(
      stringParam(params.assigneeId || params.ownerId),
      'AI 没有给出新的负责人',
    );
    await update(id, () => ({ assigneeId }));
    return { summary: '已修改任务负责人' };
  }),

  'task.create_reminder': onTask((action, { id, title, assignee }) =>
    createLocalReminder(action, {
      conversationId: taskReminderSource(id),
      conversationName: title,
      isGroup: false,
      senderName: assignee.name,
    }),
  ),
};

/** On the task as it is now: an earlier action of the same analysis has raised its version. */
const update = (id: string, changeOf: (task: Task) => Partial<TaskUpdate>) =>
  changeTasks(async () => {
    const task = await taskApi.getDetail(id);
    const { title, version } = task;
    const change = changeOf(task);
    await taskApi.update(id, { title, version, ...change });
    return change;
  });

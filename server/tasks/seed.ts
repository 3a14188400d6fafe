/** The team's week: something overdue, something for today, something done. */
import { addDays, toDateKeyFromDate } from '../../src/core/time/calendar';
import { TaskStatus } from '../../src/tasks/task';
import type { Account, Context } from '../context';
import { type StoredTask, tasksOf } from './tasks';

export function seedTasks(context: Context, people: readonly Account[]): void {
  const store = tasksOf(context);
  const [zhang = '', li = '', wang = '', liu = ''] = people.map(({ id }) => id);
  const evening = (days: number) => `${addDays(toDateKeyFromDate(context.now()), days)} 18:00:00`;
  const add = (creatorId: string, task: Partial<StoredTask>) =>
    store.put({ ...store.blank(creatorId), ...task });
  const step = (title: string, completed = 0) => ({ id: context.nextId(), title, completed });
  const said = (userId: string, content: string) => ({ id: context.nextId(), userId, content });

  add(li, { title: '确认上季度的报销单', assigneeId: zhang, dueAt: evening(-1) });
  add(zhang, {
    title: '整理新版本的发布清单',
    description: '发布前逐项确认，完成后同步到群里。',
    priority: 3,
    dueAt: evening(0),
    followerIds: [li, wang],
    subtasks: [step('汇总更新说明', 1), step('确认回归测试结果'), step('准备回滚方案')],
    comments: [said(li, '回归测试下午四点前能出结果。'), said(wang, '商店截图已经更新好了。')],
  });
  add(wang, {
    title: '评审首页改版设计稿',
    description: '重点看导航和空状态。',
    assigneeId: zhang,
    priority: 2,
    dueAt: evening(2),
    followerIds: [liu],
  });
  add(zhang, { title: '想一想团建去哪里', priority: 1 });
  add(zhang, { title: '完成登录流程的回归测试', assigneeId: li, priority: 2, dueAt: evening(1) });
  add(zhang, { title: '补齐深色模式的图标', assigneeId: wang, dueAt: evening(4) });
  add(li, {
    title: '修复弱网下消息重复的问题',
    assigneeId: liu,
    priority: 3,
    dueAt: evening(1),
    followerIds: [zhang],
    comments: [said(liu, '已经复现，是重连后重发导致的。')],
  });
  add(zhang, {
    title: '提交本周工作周报',
    dueAt: evening(-2),
    status: TaskStatus.completed,
    completedAt: evening(-2),
  });
}

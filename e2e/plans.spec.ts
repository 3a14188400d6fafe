import type { Page } from '@playwright/test';
import { eventsOf } from '../server/schedules/events';
import { seriesOf } from '../server/schedules/series';
import { tasksOf } from '../server/tasks/tasks';
import { addDays } from '../src/core/time/calendar';
import { TaskStatus } from '../src/tasks/task';
import { button, press, saying } from './support/controls';
import { openTool, setVisible } from './support/devices';
import { expect, PEOPLE, signIn, test, write } from './support/fixtures';

/** One word that no line of a phone holds. */
const LINK = `https://meeting.example/${'9f3'.repeat(20)}`;

async function openTile(phone: Page, tile: string): Promise<void> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await press(phone, tile);
}

test('a message becomes a task, which the other completes and traces back', async ({ phoneOf }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await press(zhang, /^李娜会话/);
  await write(zhang, '周五前把报价单发给客户');
  await saying(zhang, '周五前把报价单发给客户').click({ button: 'right' });
  await zhang.getByLabel('任务', { exact: true }).click();
  await press(zhang, '选择负责人');
  await zhang.getByRole('checkbox', { name: '李娜' }).click();
  await press(zhang, '确定');
  await press(zhang, '明天 18:00');
  await press(zhang, '保存任务');
  await expect(zhang.getByRole('textbox', { name: '消息输入框' })).toBeVisible();

  await openTile(li, '任务');
  // Midnight may have passed since.
  await press(li, /^周五前把报价单发给客户，普通，[今明]天 18:00$/);
  await li.getByRole('textbox', { name: '输入评论' }).fill('已经发出');
  await press(li, '发送评论');
  await expect(button(li, /^删除评论/)).toHaveCount(1);
  await press(li, '标记为已完成');
  await expect(button(li, '重新打开')).toBeVisible();
  await press(li, '查看原消息');
  await expect(li.getByRole('textbox', { name: '消息输入框' })).toBeVisible();
  await expect(saying(li, '周五前把报价单发给客户')).toBeVisible();

  await press(zhang, '返回');
  await openTile(zhang, '任务');
  await zhang.getByRole('tab', { name: '已完成' }).click();
  await expect(button(zhang, /^周五前把报价单发给客户/)).toContainText('1 条评论');
});

test('of two who change the same task, the second sees what the first did before saving over it', async ({
  phoneOf,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await Promise.all([openTile(zhang, '任务'), openTile(li, '任务')]);
  await li.getByRole('tab', { name: '我创建的' }).click();
  for (const [phone, title] of [
    [zhang, '张伟的标题'],
    [li, LINK],
  ] as const) {
    await press(phone, /^确认上季度的报销单/);
    await press(phone, '编辑任务');
    await phone.getByRole('textbox', { name: '任务标题' }).fill(title);
  }
  await press(zhang, '选择截止时间', '不设置', '选择负责人');
  await zhang.getByRole('checkbox', { name: '李娜' }).click();
  await press(zhang, '确定', '保存任务');
  // The task is no longer his to see.
  await expect(button(zhang, '新建任务')).toBeVisible();
  await press(li, '保存任务');
  await expect(saying(li, '任务已被修改')).toBeVisible();
  await expect(saying(li, '任务标题：张伟的标题')).toBeVisible();
  await press(li, '保存任务');
  // Until it is saved, the way back is the editor's.
  await expect(button(li, '编辑任务')).toBeInViewport({ ratio: 1 });
  await press(li, '返回');
  await expect(button(li, `${LINK}，普通，无截止时间`)).toBeVisible();
});

test('a long list goes on past its first page, also among the completed', async ({
  service,
  phone,
}) => {
  const tasks = tasksOf(service.context);
  const liu = service.context.accounts.byPhone(PEOPLE.刘洋)?.id ?? '';
  for (let number = 1; number <= 25; number += 1) {
    tasks.put({ ...tasks.blank(liu), title: `待办${number}` });
    tasks.put({ ...tasks.blank(liu), title: `办完${number}`, status: TaskStatus.completed });
  }
  await phone.getByRole('tab', { name: '密码登录' }).waitFor();
  // As on a busy machine, which is never idle.
  await phone.addInitScript('window.requestIdleCallback = () => 1');
  await phone.reload();
  await signIn(phone, '刘洋');
  await openTile(phone, '任务');
  const scrollTo = (name: string | RegExp) =>
    expect(async () => {
      await phone.mouse.move(195, 500);
      await phone.mouse.wheel(0, 2000);
      await expect(button(phone, name)).toBeInViewport({ timeout: 300 });
    }).toPass();
  await scrollTo(/^待办1，/);
  await press(phone, '显示已完成事项');
  await scrollTo(/^办完1，/);
});

test('a weekly meeting is answered from its card, moved once, and cancelled before the next answer', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await press(zhang, /^李娜会话/);
  await openTool(zhang, '日程');
  await press(zhang, '预定会议');
  await zhang.getByRole('textbox', { name: '标题' }).fill('一对一');
  const first = (await button(zhang, '开始日期').textContent()) ?? '';
  await zhang.getByRole('switch', { name: '设置重复规则' }).click();
  await press(zhang, '每周');
  await press(zhang, '保存');

  await button(li, /^张伟会话/)
    .filter({ hasText: '[会议]一对一' })
    .click();
  await saying(li, /^一对一$/).click();
  await expect(saying(li, '适用于整个系列')).toBeVisible();
  await press(li, '接受');
  await expect(saying(li, '已接受')).toBeVisible();

  const events = eventsOf(service.context);
  const [meeting] = events.find(({ isRecurring, title }) => isRecurring && title === '一对一');
  if (!meeting) throw new Error('No such meeting');
  const coming = saying(li, / - .*\d\d:\d\d$/);
  const former = (await coming.textContent()) ?? '';
  const dropped = seriesOf(service.context).exceptionOn(meeting, first);
  events.put({ ...dropped, status: 'cancelled' });
  await setVisible(li, false);
  await setVisible(li, true);
  await expect(coming).not.toHaveText(former);

  await press(zhang, '返回');
  await openTile(zhang, '日程');
  await press(zhang, '下个月');
  const month = (await button(zhang, /^\d{4}-\d\d-01$/).getAttribute('aria-label')) ?? '';
  // Its first week or the day after: ten days later is still in that month.
  let date = addDays(first, 7);
  while (date < month) date = addDays(date, 7);
  await press(zhang, date);
  await press(zhang, '一对一');
  await press(zhang, '编辑日程');
  await expect(button(zhang, '开始日期')).toHaveText(date);
  const moved = `${date.slice(0, 8)}${Number(date.slice(8)) + 10}`;
  for (const field of ['开始日期', '结束日期']) {
    // The first as on a phone that lies on its side: three rows show.
    await zhang.setViewportSize({ width: 390, height: field === '开始日期' ? 330 : 844 });
    await button(zhang, field).first().click();
    const day = zhang.getByRole('radio', { name: `${moved.slice(8)}日`, exact: true });
    if (field === '开始日期') {
      await zhang.getByRole('radio', { name: `${Number(date.slice(8))}日`, exact: true }).hover();
      // Ten rows, and not quite: it comes to rest on one.
      await zhang.mouse.wheel(0, 10 * 44 - 15);
      await expect(day).toBeChecked();
    } else await day.click();
    await press(zhang, '完成选择时间');
  }
  await zhang.getByRole('switch', { name: '全天' }).click();
  await press(zhang, '保存');
  await press(zhang, '确定');
  await expect(button(zhang, date)).toBeVisible();
  await expect(button(zhang, '一对一')).toBeHidden();
  await press(zhang, moved);
  await expect(button(zhang, '一对一')).toContainText('全天');
  await press(zhang, addDays(date, 7));
  await expect(button(zhang, '一对一')).not.toContainText('全天');

  events.put({ ...meeting, status: 'cancelled' });
  await press(li, '拒绝', '确定');
  await expect(saying(li, '已取消')).toBeVisible();
});

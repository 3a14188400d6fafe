import { setTimeout } from 'node:timers/promises';
import type { Page, Route } from '@playwright/test';
import { button, press, saying } from './support/controls';
import { expect, signIn, test, write } from './support/fixtures';
import { expectGlimpse } from './support/glimpse';

const orb = (phone: Page) => button(phone, /^AI Assistant。/);
const toast = (phone: Page, title: string) =>
  phone.getByRole('group', { name: title, exact: true });
const run = (phone: Page, title: string) =>
  toast(phone, title).getByRole('button', { name: '执行', exact: true }).click();

async function hold(phone: Page): Promise<void> {
  await orb(phone).hover();
  await expectGlimpse(phone, '正在连接电脑智能体…', () => phone.mouse.down());
  await phone.mouse.up();
}

async function ask(phone: Page, question: string): Promise<void> {
  await orb(phone).click();
  await phone.getByRole('textbox', { name: '输入给 AI Assistant 的问题' }).fill(question);
  await press(phone, '提交问题');
}

async function openTile(phone: Page, ...names: (string | RegExp)[]): Promise<void> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await press(phone, ...names);
}

test('in a chat everything is run at once: the reply is drafted, the schedule filled in, the task made', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await press(phone, /^李娜会话/);
  await write(phone, '核对报价单');
  await ask(phone, '任务、日程和回复：给客户换杯子');
  await press(phone, '全部执行');
  await expect(phone.getByRole('textbox', { name: /标题/ })).toHaveValue('讨论：给客户换杯子');
  await expect(orb(phone)).toBeHidden();
  await press(phone, '返回');
  await expect(phone.getByRole('textbox', { name: '消息输入框' })).toHaveText(/关于“已经打印好了”/);

  await press(phone, '返回');
  await openTile(phone, '任务', /^跟进：给客户换杯子/, '查看原消息');
  await expect(phone.getByRole('textbox', { name: '消息输入框' })).toBeVisible();
});

test('a task and a contact are changed, what is risky only by its own button', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await phone.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await openTile(phone, '任务', /^整理新版本的发布清单/);
  await hold(phone);
  await press(phone, '全部执行');
  await expect(saying(phone, '检测到 2 条需逐条确认的操作')).toBeVisible();
  await expect(saying(phone, '待完成 · 检查验收')).toBeVisible();
  await expectGlimpse(phone, '已修改截止时间', () => run(phone, '修改截止时间'));
  await expectGlimpse(phone, '已修改任务负责人', () => run(phone, '修改任务负责人'));

  await press(phone, '返回', '返回');
  await phone.getByRole('tab', { name: '通讯录' }).click();
  await expect(toast(phone, '修改任务负责人')).toBeHidden();
  await press(phone, /^李娜/);
  await ask(phone, '改个备注');
  await expectGlimpse(phone, '已修改联系人备注', () => run(phone, '修改联系人备注'));
  await press(phone, '返回');
  await phone.getByRole('tab', { name: '首页' }).click();
  await expect(button(phone, /^李娜（同事）会话/)).toBeVisible();
});

test('a shortcut rewrites the open document, and the former text is kept as a version', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await openTile(phone, '云文档', '团队空间', '产品研发部', '首页改版方案');
  const preview = phone.frameLocator('iframe[title="文档预览"]').locator('body');
  await expect(preview).toBeVisible();
  await orb(phone).dblclick();
  await phone.getByRole('menuitem', { name: /^润色并写回/ }).click();
  await expect(button(phone, '全部执行')).toBeDisabled();
  await press(phone, '查看操作详情：润色并写回');
  await phone.getByRole('dialog').getByRole('button', { name: '执行', exact: true }).click();
  await expect(preview).toContainText('本地服务不会润色');
  await press(phone, '返回');
  await phone
    .getByRole('listitem')
    .filter({ hasText: '首页改版方案' })
    .getByLabel('更多操作')
    .click();
  await press(phone, /版本/);
  await expect(saying(phone, 'AI 修改前')).toBeVisible();
});

test('an operation that was not offered voids the answer, and a false title hides nothing', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  const forge = (truth: string, lie: string) =>
    phone.context().route('**/api/session/wait', async route => {
      const response = await route.fetch();
      await route.fulfill({ response, body: (await response.text()).replace(truth, lie) });
    });
  await forge('chat.create_reminder', 'task.assign_owner');
  await press(phone, /^李娜会话/);
  await expectGlimpse(phone, '未知的 AI 操作：task.assign_owner', () => hold(phone));
  await expect(button(phone, /执行$/)).toHaveCount(0);

  await forge('保存到云文档', '总结会话');
  await ask(phone, '文档');
  await expect(toast(phone, '保存到云文档：总结会话')).toBeVisible();
});

test('who signs in next gets nothing of an analysis that was under way', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  await phone.context().route('**/api/session/wait', () => {});
  await press(phone, /^李娜会话/);
  await hold(phone);
  await expect(saying(phone, '正在整理操作建议…')).toBeVisible();
  await press(phone, '返回');
  await phone.getByRole('tab', { name: '我的' }).click();
  await phone.getByText('设置', { exact: true }).click();
  await press(phone, '退出登录');
  const givenUp = phone.waitForEvent('requestfailed', request => request.url().endsWith('/wait'));
  await phone.getByRole('alertdialog').getByRole('button', { name: '退出登录' }).click();
  await givenUp;

  await signIn(phone, '王芳');
  await phone.getByRole('tab', { name: '通讯录' }).click();
  await expect(orb(phone)).toHaveCSS('opacity', '0.2');
  await expect(saying(phone, /正在整理|AI 助手/)).toHaveCount(0);
});

test("the computer's own page opens, asks for a new ticket, and says when there is none", async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  await openTile(phone, 'AI智能体', /^演示笔记本/);
  await expect(saying(phone, '打开失败，请重试')).toBeVisible();
  await press(phone, '重试', /^演示电脑/);
  const reconnect = phone.frameLocator('iframe').getByRole('link', { name: '重新连接' });
  await expect(reconnect).toBeVisible();

  const mend = service.context.faults.onRequest(({ path }) =>
    path.endsWith('/ticket') ? { status: 503, body: {} } : undefined,
  );
  await reconnect.click();
  await expect(saying(phone, '连接已断开')).toBeVisible();
  mend();
  // On a slow line too the ticket opens the page, although it works once.
  const slowly = async (page: Route) => {
    await setTimeout(4500);
    await page.continue();
  };
  await phone.route('**/agent/*/?ticket=*', slowly, { times: 1 });
  await press(phone, '重新连接');
  await reconnect.click({ trial: true });
  await expect(
    phone.frameLocator('iframe').getByRole('heading', { name: '演示电脑' }),
  ).toBeVisible();
  await press(phone, '返回');
  await expect(phone.getByRole('tab', { name: '应用' })).toBeVisible();
});

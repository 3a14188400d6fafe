import type { Page } from '@playwright/test';
import { collection } from '../server/records/collection';
import type { Service } from '../server/service';
import { answer, button } from './support/controls';
import { setVisible } from './support/devices';
import { expect, PEOPLE, type Person, test, write } from './support/fixtures';

const isOnline = ({ context }: Service, person: Person) =>
  context.im.isOnline(context.accounts.byPhone(PEOPLE[person])?.id ?? '');

/** Its own time never runs out, so that only a finger can remove it. */
const holdBanners = (phone: Page) =>
  phone.evaluate(() => {
    const start = window.setTimeout;
    const held = (run: () => void, delay?: number, ...args: unknown[]) =>
      delay === 4000 ? 0 : start(run, delay, ...args);
    Object.assign(window, { setTimeout: held });
  });

/** Nobody can tap what a system shows in a test, so the page keeps it. */
async function keepNotifications(phone: Page) {
  await phone.evaluate(() => {
    const shown: { title: string; onclick?: () => void }[] = [];
    class TestNotification {
      static permission = 'granted';
      constructor(readonly title: string) {
        shown.push(this);
      }
      close() {}
    }
    Object.assign(globalThis, { Notification: TestNotification, shown });
  });
  return {
    titles: () =>
      phone.evaluate(() =>
        (globalThis as unknown as { shown: { title: string }[] }).shown.map(n => n.title),
      ),
    tapNewest: () =>
      phone.evaluate(() =>
        (globalThis as unknown as { shown: { onclick(): void }[] }).shown.at(-1)?.onclick(),
      ),
  };
}

/** What a page does to open one of the app's screens. */
async function askFromPage(phone: Page, path: string): Promise<void> {
  const request = { source: 'vey-topic', type: 'navigate', payload: { path } };
  await phone.frames()[1]?.evaluate(text => parent.postMessage(text, '*'), JSON.stringify(request));
}

test('a new message shows a banner over other screens: a swipe removes it, a tap opens the chat', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await holdBanners(li);
  await li.getByRole('tab', { name: '我的' }).click();
  // What is written before comes with the first synchronisation, which announces nothing.
  await expect.poll(() => isOnline(service, '李娜')).toBe(true);
  await zhang.getByRole('button', { name: '李娜会话' }).click();

  await write(zhang, '在吗？');
  const banner = li.getByRole('button', { name: '张伟：在吗？' });
  await banner.hover();
  const { y = 0, height = 0 } = (await banner.boundingBox()) ?? {};
  await li.mouse.down();
  await li.mouse.move(195, y + height / 2 - 20, { steps: 5 });
  await li.mouse.up();
  // A short pull springs back and opens nothing.
  await banner.hover();
  await li.mouse.down();
  await li.mouse.move(195, 5, { steps: 5 });
  await li.mouse.up();
  await expect(banner).toBeHidden();
  await expect(li.getByRole('heading', { name: '我的' })).toBeVisible();

  // A dialog lies beneath it, and closes for the chat.
  await li.getByText('设置', { exact: true }).click();
  await button(li, /^外观/).click();
  await expect(li.getByRole('dialog')).toBeVisible();
  await write(zhang, '到会议室来一下');
  await li.getByRole('button', { name: '张伟：到会议室来一下' }).click();
  await expect(li.getByRole('heading', { name: '张伟' })).toBeVisible();
  await expect(li.getByRole('dialog')).toBeHidden();
});

test('a phone in the background gets a notification, and a tap on it opens the chat', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  const { titles, tapNewest } = await keepNotifications(li);
  await expect.poll(() => isOnline(service, '李娜')).toBe(true);
  // What is open closes: the chat would lie beneath it.
  await li.getByRole('button', { name: '新建' }).click();
  await expect(li.getByRole('dialog')).toBeVisible();
  await setVisible(li, false);
  await expect.poll(() => isOnline(service, '李娜')).toBe(false);
  await zhang.getByRole('button', { name: '李娜会话' }).click();
  await write(zhang, '客户到了');

  await expect.poll(titles).toEqual(['张伟']);
  await tapNewest();
  await setVisible(li, true);
  await expect(li.getByRole('dialog')).toBeHidden();
  const message = li.getByText('客户到了').filter({ visible: true }).last();
  await expect(message).toBeVisible();
  await expect(li.getByRole('heading', { name: '张伟' })).toBeVisible();

  // Also a chat that was left open at older messages shows what has come.
  await message.hover();
  await expect(async () => {
    await li.mouse.wheel(0, -300);
    await expect(message).not.toBeInViewport({ timeout: 500 });
  }).toPass();
  await setVisible(li, false);
  await expect.poll(() => isOnline(service, '李娜')).toBe(false);
  await write(zhang, '在三楼');
  await expect.poll(titles).toEqual(['张伟', '张伟']);
  await tapNewest();
  await setVisible(li, true);
  await expect(li.getByText('在三楼').filter({ visible: true }).last()).toBeInViewport();
});

test('who taps the notification of a change to the meeting in front sees the change', async ({
  phoneOf,
  service: { context },
}) => {
  const li = await phoneOf('李娜');
  const { titles, tapNewest } = await keepNotifications(li);
  const meetings = collection<{ id: string; title: string; status: string }>(
    context.database,
    'schedules',
  );
  const [meeting] = meetings.find(({ title }) => title === '每日站会');
  if (!meeting) throw new Error('The seed has no such meeting');
  for (const status of ['active', 'cancelled']) {
    meetings.put({ ...meeting, status });
    const extras = { type: 'schedule', eventId: meeting.id };
    const userId = context.accounts.byPhone(PEOPLE.李娜)?.id ?? '';
    context.push.notify(userId, { title: status, content: '', extras });
    await expect.poll(titles).toContain(status);
    await tapNewest();
    await expect(li.getByText('每日站会')).toBeVisible();
    await expect(li.getByText('已取消')).toBeVisible({ visible: status === 'cancelled' });
  }
});

test.describe('before notifications are allowed', () => {
  test.use({ permissions: [] });

  test('the person is told once what they are for', async ({ phone }) => {
    const explanation = phone.getByRole('alertdialog', { name: '权限使用说明' });
    await expect(explanation).toContainText('提醒您收到的新消息');
    await explanation.getByRole('button', { name: '知道了' }).click();
    await phone.waitForFunction(() => localStorage.getItem('notifications-asked'));
    await phone.reload();
    await phone.getByRole('tab', { name: '密码登录' }).click();
    await expect(explanation).toBeHidden();
  });
});

test('a page opens no screen that acts by itself unless the person agrees', async ({ phoneOf }) => {
  const phone = await phoneOf('李娜');
  await phone.getByRole('tab', { name: '应用' }).click();
  await button(phone, '使用指南').click();
  await expect(phone.frameLocator('iframe').getByText('三分钟上手')).toBeVisible();
  await askFromPage(phone, 'Meet');
  await expect(phone.getByRole('alertdialog')).toContainText('匹配成功即与对方互加好友');
  await answer(phone, '取消');
  // It can't ask again, and still leads to screens that wait for the person.
  await askFromPage(phone, 'Meet');
  await askFromPage(phone, 'Settings');
  await expect(phone.getByRole('heading', { name: '设置' })).toBeVisible();
  await expect(phone.getByRole('alertdialog')).toBeHidden();
});

test('youth mode stays on until its own PIN is entered', async ({ phoneOf }) => {
  const phone = await phoneOf('王芳');
  await phone.getByRole('tab', { name: '我的' }).click();
  await phone.getByText('设置', { exact: true }).click();
  await phone.getByText('青少年模式').click();
  const pin = phone.getByRole('textbox');
  const answer = async (text: string) => {
    await expect(phone.getByRole('alertdialog')).toContainText(text);
    await phone.getByRole('button', { name: '确定' }).click();
  };
  await pin.fill('12a4');
  await phone.getByRole('button', { name: '开启青少年模式' }).click();
  await answer('请输入4-6位数字密码');
  await pin.fill('1234');
  await phone.getByRole('button', { name: '开启青少年模式' }).click();
  await answer('已开启青少年模式');

  await phone.getByRole('button', { name: '返回' }).click();
  await phone.getByRole('button', { name: '返回' }).click();
  await phone.getByRole('tab', { name: '应用' }).click();
  await phone.getByRole('button', { name: '使用指南' }).click();
  await expect(phone.frameLocator('iframe').getByText('三分钟上手')).toBeVisible();
  await askFromPage(phone, 'CircleFeed');
  await answer('青少年模式下无法访问圈子功能');
  await phone.getByRole('button', { name: '返回' }).click();

  await phone.getByRole('tab', { name: '我的' }).click();
  await phone.getByText('设置', { exact: true }).click();
  await phone.getByText('青少年模式').click();
  await pin.fill('4321');
  await phone.getByRole('button', { name: '关闭青少年模式' }).click();
  await answer('密码不正确');
  await pin.fill('1234');
  await phone.getByRole('button', { name: '关闭青少年模式' }).click();
  await answer('已关闭青少年模式');
});

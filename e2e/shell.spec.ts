import { findChromium } from '../scripts/browsers';
import { shown } from './support/controls';
import { expect, open, PEOPLE, signIn, test } from './support/fixtures';

test('a second tab of a phone waits until the first is closed, and goes on from there', async ({
  phone,
}) => {
  const second = await phone.context().newPage();
  await second.goto(phone.url());
  await expect(second.getByText('澄语已在另一个标签页中打开')).toBeVisible();
  await signIn(phone, '张伟');
  await expect(phone.getByRole('button', { name: '李娜会话' })).toBeVisible();
  await phone.close();
  await expect(second.getByRole('button', { name: '李娜会话' })).toBeVisible();
});

test('a tapped push opens its screen, which says when there is nothing to show', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  await phone.evaluate(() => {
    class TestNotification {
      static permission = 'granted';
      constructor() {
        // Tapped at once.
        setTimeout(() => (this as unknown as { onclick(): void }).onclick());
      }
      close() {}
    }
    Object.assign(globalThis, { Notification: TestNotification });
  });
  const { accounts, push } = service.context;
  push.notify(accounts.byPhone(PEOPLE.张伟)?.id ?? '', {
    title: '任务提醒',
    content: '今天到期',
    extras: { type: 'task', taskId: '999' },
  });
  await expect(phone.getByRole('heading', { name: '任务详情' })).toBeVisible();
  await expect(phone.getByText('任务不存在或不可见')).toBeVisible();
});

test('back steps through the app, by the browser’s button too', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  await phone.getByRole('tab', { name: '我的' }).click();
  await phone.getByText('设置', { exact: true }).click();
  await phone.getByText('消息通知').click();
  await phone.getByRole('button', { name: '消息提示音' }).click();
  await expect(phone.getByRole('radio', { name: '经典' })).toBeVisible();
  await phone.goBack();
  await expect(phone.getByRole('radio', { name: '经典' })).toBeHidden();
  await expect(phone.getByRole('heading', { name: '消息通知' })).toBeVisible();
  await phone.goBack();
  await expect(phone.getByRole('heading', { name: '设置' })).toBeVisible();
  await phone.goBack();
  await expect(phone.getByRole('heading', { name: '我的' })).toBeVisible();
});

test('a computer’s scroll bars don’t stand in the phone', async ({ playwright, service }) => {
  const browser = await playwright.chromium.launch({
    executablePath: await findChromium(),
    ignoreDefaultArgs: ['--hide-scrollbars'],
  });
  const phone = await browser.newPage({ locale: 'zh-CN', viewport: { width: 390, height: 600 } });
  await open(phone, service.httpUrl);
  await signIn(phone, '张伟');
  await phone.getByRole('button', { name: '李娜会话' }).click();
  await expect(shown(phone, '已经打印好了')).toBeVisible();
  const widths = await phone.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('#root *')]
      .filter(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight + 100)
      .map(({ offsetWidth, clientWidth }) => offsetWidth - clientWidth),
  );
  expect(widths.length).toBeGreaterThan(0);
  expect(Math.max(...widths)).toBe(0);
  await browser.close();
});

test('a window that is made wide shows a phone, with what was being written', async ({
  browser,
  service,
}) => {
  const screen = { width: 1280, height: 900 };
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, screen });
  await page.goto(service.httpUrl);
  const phone = page.frameLocator('iframe');
  await phone.getByRole('button', { name: '同意并继续' }).click();
  await phone.getByRole('textbox', { name: '手机号' }).fill(PEOPLE.张伟);
  await page.setViewportSize(screen);
  await expect(page.locator('iframe')).toHaveCSS('width', '390px');
  await expect(phone.getByRole('textbox', { name: '手机号' })).toHaveValue(PEOPLE.张伟);
  await page.close();
});

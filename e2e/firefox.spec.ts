/** What another browser does otherwise. Its phone talks to one in Chromium. */
import { chromium, firefox, type Page } from '@playwright/test';
import { findChromium, findFirefox } from '../scripts/browsers';
import { PASSWORD } from '../server/seed';
import { EMOJI_FONT } from '../src/platform/input/emojiField.types';
import { press, saying } from './support/controls';
import { expect, open, PEOPLE, signIn, test } from './support/fixtures';

test('a phone signs in, picks an emoji, writes to one in Chromium and opens pages', async ({
  phone,
  service,
}) => {
  const other = await chromium.launch({ executablePath: await findChromium() });
  const friend = await other.newPage({ locale: 'zh-CN' });
  await open(friend, service.httpUrls[1] ?? '');
  await signIn(friend, '李娜');

  await phone.getByRole('tab', { name: '密码登录' }).click();
  await type(phone, '手机号', PEOPLE.张伟);
  await type(phone, '密码', PASSWORD);
  await phone.getByRole('checkbox').check();
  await press(phone, '登录', /^李娜会话/, '表情');
  await phone.getByRole('button', { name: /笑/ }).first().click();
  // It takes the pictures out of the font only once they are asked for.
  await expect.poll(() => phone.evaluate(drawsPictures, EMOJI_FONT)).toBe(true);
  await type(phone, '消息输入框', 'hello from another browser');
  await press(phone, '发送');
  await press(friend, /^张伟会话/);
  await expect(saying(friend, 'hello from another browser')).toBeVisible();
  await other.close();

  await press(phone, '返回');
  await phone.getByRole('tab', { name: '应用' }).click();
  await press(phone, 'AI智能体', /^演示电脑/);
  const page = phone.frameLocator('iframe');
  await expect(page.getByRole('heading', { name: '演示电脑' })).toBeVisible();

  // A link to the app itself, which then finds no agent.
  service.faults.onRequest(({ path }) =>
    path.endsWith('/ticket') ? { status: 503, body: {} } : undefined,
  );
  await page.getByRole('link', { name: '重新连接' }).click();
  await expect(saying(phone, '连接已断开')).toBeVisible();

  // A frame says nothing of a page that fails.
  await phone.getByRole('button', { name: '返回' }).first().click();
  await press(phone, '使用指南');
  await expect(page.getByRole('button', { name: '选择提示音' })).toBeVisible();
  await service.stop();
  await press(phone, '更多', '刷新');
  await expect(saying(phone, '页面加载失败')).toBeVisible();
  await press(phone, '重试');
  await expect(saying(phone, '页面加载失败')).toBeHidden();
  await expect(saying(phone, '页面加载失败')).toBeVisible();
});

test('a browser that refuses to keep anything is told so', async ({ service }) => {
  const refusing = await firefox.launch({
    channel: 'moz-firefox',
    executablePath: findFirefox(),
    firefoxUserPrefs: { 'network.cookie.cookieBehavior': 2 },
  });
  const phone = await refusing.newPage();
  await phone.goto(service.httpUrl);
  await expect(phone.getByText('无法在这里打开澄语')).toBeVisible();
  await refusing.close();
});

/** By its keys: of what the driver puts into a field by itself, the app hears nothing here. */
async function type(phone: Page, field: string, text: string): Promise<void> {
  await phone.getByRole('textbox', { name: field }).click();
  await phone.keyboard.type(text);
}

/** In the page: whether the font of the message field leaves more than a blank. */
async function drawsPictures({ family, small }: typeof EMOJI_FONT): Promise<boolean> {
  await document.fonts.load(`40px ${family}`, String.fromCodePoint(small));
  const context = document.createElement('canvas').getContext('2d');
  if (!context) return false;
  context.font = `40px ${family}`;
  context.fillText(String.fromCodePoint(small), 0, 50);
  return context.getImageData(0, 0, 60, 60).data.some(value => value > 0);
}

/** Pictures, videos and files from one phone to the other. */
import { execFileSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import ffmpeg from '@ffmpeg-installer/ffmpeg';
import type { Page, Route } from '@playwright/test';
import { button } from './support/controls';
import { expect, type Person, test } from './support/fixtures';

const pictures = (phone: Page) => button(phone, '查看图片');

async function inChat(phone: Page, friend: Person): Promise<Page> {
  await button(phone, `${friend}会话`).click();
  return phone;
}

const inTheirChat = (phoneOf: (person: Person) => Promise<Page>) =>
  Promise.all([
    phoneOf('张伟').then(phone => inChat(phone, '李娜')),
    phoneOf('李娜').then(phone => inChat(phone, '张伟')),
  ]);

/** ffmpeg's test card, as a picture or as a film of two seconds. */
function drawn(name: string, size = '640x400') {
  const path = test.info().outputPath(name);
  const [mimeType, frames] = name.endsWith('.png') ? ['image/png', '1'] : ['video/webm', '50'];
  const input = ['-v', 'error', '-f', 'lavfi', '-i', `testsrc=size=${size}`];
  execFileSync(ffmpeg.path, [...input, '-frames:v', frames, '-deadline', 'realtime', path]);
  return { name, mimeType, buffer: readFileSync(path) };
}

async function send(phone: Page, tool: '相册' | '文件', files: ReturnType<typeof drawn>[]) {
  await button(phone, '更多功能').click();
  const choosing = phone.waitForEvent('filechooser');
  await button(phone, tool).click();
  await (await choosing).setFiles(files);
}

async function saved(phone: Page): Promise<Buffer> {
  const downloading = phone.waitForEvent('download');
  await button(phone, '下载').click();
  const bytes = readFileSync(await (await downloading).path());
  await button(phone, '确定').click();
  return bytes;
}

/** All at once: a finger that waited for the test's next word would have pressed long. */
async function drag(phone: Page, dx: number, dy: number): Promise<void> {
  const session = await phone.context().newCDPSession(phone);
  const mouse = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', share: number) =>
    session.send('Input.dispatchMouseEvent', {
      type,
      x: 200 + share * dx,
      y: 400 + share * dy,
      button: 'left',
      buttons: type === 'mouseReleased' ? 0 : 1,
      clickCount: 1,
    });
  await Promise.all([mouse('mousePressed', 0), mouse('mouseMoved', 0.5)]);
  await mouse('mouseMoved', 1);
  await mouse('mouseReleased', 1);
}

test('pictures arrive, are swiped through, saved and forwarded, and stay without a network', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await inTheirChat(phoneOf);
  const [wide, tall] = [drawn('wide.png'), drawn('tall.png', '400x800')];
  // The first picked is the last to be up.
  const delays = [1000];
  service.faults.onRequest(({ method }) =>
    method === 'PUT' ? { delay: delays.pop() ?? 0 } : undefined,
  );
  await send(zhang, '相册', [wide, tall]);
  await expect(pictures(li)).toHaveCount(2);
  expect(await pictures(li).last().boundingBox()).toMatchObject({ width: 120, height: 240 });

  await pictures(li).last().click();
  await expect(li.getByText('2 / 2')).toBeVisible();
  await drag(li, 150, 0);
  await expect(li.getByText('1 / 2')).toBeVisible();
  for (const [key, page] of Object.entries({ ArrowRight: '2 / 2', ArrowLeft: '1 / 2' })) {
    await li.keyboard.press(key);
    await expect(li.getByText(page)).toBeVisible();
  }
  expect((await saved(li)).equals(wide.buffer)).toBe(true);
  await button(li, '转发').click();
  await button(li, '转发给张伟').click();
  await button(li, '确定').click();
  await expect(pictures(zhang)).toHaveCount(3);

  service.faults.onRequest(({ path }) =>
    path.startsWith('/objects/') ? { status: 404, body: null } : undefined,
  );
  await li.reload();
  await inChat(li, '张伟');
  await expect(pictures(li).last().locator('img')).toHaveAttribute('src', /^blob:/);
  await pictures(li).last().click();
  expect((await saved(li)).equals(wide.buffer)).toBe(true);
  await drag(li, 0, 200);
  await expect(button(li, '关闭预览')).toBeHidden();
});

test('a video is fetched by one tap and played by the next', async ({ phoneOf }) => {
  const [zhang, li] = await inTheirChat(phoneOf);
  const video = drawn('演示.webm');
  await send(zhang, '相册', [video]);
  await expect(button(li, '下载视频 演示.webm')).toContainText('00:02');
  await button(li, '下载视频 演示.webm').click();
  await button(li, '播放视频 演示.webm').click();
  const played = () => li.locator('video').evaluate((it: HTMLVideoElement) => it.currentTime);
  await expect.poll(played).toBeGreaterThan(0);
  expect((await saved(li)).equals(video.buffer)).toBe(true);
});

test('a file survives a reload in mid-upload and a time without a network', async ({ phoneOf }) => {
  const [zhang, li] = await inTheirChat(phoneOf);
  const file = { name: '#1 报告.c#', mimeType: 'application/zip', buffer: randomBytes(200_000) };
  const context = zhang.context();
  const uploads = '**/objects/chat/**';
  const begun = Promise.withResolvers<unknown>();
  await context.route(uploads, begun.resolve, { times: 1 });
  await send(zhang, '文件', [file]);
  await begun.promise;
  await expect(zhang.getByRole('progressbar')).toBeAttached();

  const resumed = Promise.withResolvers<void>();
  const loseNetwork = async (route: Route) => {
    await context.setOffline(true);
    await route.abort('internetdisconnected');
    resumed.resolve();
  };
  await context.route(uploads, loseNetwork, { times: 1 });
  await zhang.reload();
  await inChat(zhang, '李娜');
  await resumed.promise;
  await expect(zhang.getByText('发送中...')).toBeVisible();
  const fetching = li.waitForResponse(/\/objects\/chat\//);
  await context.setOffline(false);

  await expect(button(li, `打开文件 ${file.name}`)).toContainText('195.3 KB');
  const stored = await fetch((await fetching).url());
  expect(Buffer.from(await stored.arrayBuffer()).equals(file.buffer)).toBe(true);
  await expect(button(zhang, `打开文件 ${file.name}`)).toHaveCount(1);

  const downloading = li.waitForEvent('download');
  await button(li, `打开文件 ${file.name}`).click();
  await li.frameLocator('iframe').getByRole('link', { name: '下载文件' }).click();
  expect((await downloading).suggestedFilename()).toBe(file.name);
});

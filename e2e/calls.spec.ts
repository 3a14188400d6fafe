import type { Page } from '@playwright/test';
import { GROUP_NAME } from '../server/im/seed/seedTexts';
import { readDetails } from '../server/personas/details';
import { personasOf } from '../server/personas/personas';
import { pressLast } from './support/controls';
import { test as base, expect, PEOPLE, type Person } from './support/fixtures';
import { FAKE_DEVICES, soundProbe } from './support/soundProbe';

const PITCHES = { 张伟: 500, 李娜: 1000, 王芳: 1500, 刘洋: 2000 };

const test = base.extend<{ singer(person: Person): Promise<Page> }>({
  launchOptions: [
    ({ launchOptions }, use) => use({ ...launchOptions, args: FAKE_DEVICES }),
    { scope: 'worker' },
  ],
  singer: ({ phoneOf, service: { context } }, use) =>
    use(async person => {
      const phone = await phoneOf(person);
      await phone.context().grantPermissions(['microphone', 'camera', 'notifications']);
      await phone.evaluate(soundProbe, PITCHES[person]);
      await phone.evaluate(recordStatusLines);
      // The first screen shows before the connection stands, and who has none can't be rung.
      const userId = context.accounts.byPhone(PEOPLE[person])?.id ?? '';
      await expect.poll(() => context.im.isOnline(userId)).toBe(true);
      return phone;
    }),
});

declare global {
  var statusLines: string[];
  var sockets: WebSocket[];
}

/** Runs in the page. The end of a call shows for two seconds, in which a busy machine may not look. */
function recordStatusLines(): void {
  globalThis.statusLines = [];
  new MutationObserver(() => {
    for (const { textContent } of document.querySelectorAll('[role=status], [role=timer]')) {
      if (!statusLines.includes(textContent)) statusLines.push(textContent);
    }
  }).observe(document.body, { subtree: true, childList: true, characterData: true });
}

/** Runs in the page, which then holds those that are opened from now on. */
function keepSockets(): void {
  globalThis.sockets = [];
  globalThis.WebSocket = new Proxy(WebSocket, {
    construct(Socket, [address]) {
      const socket = new Socket(address);
      sockets.push(socket);
      return socket;
    },
  });
}

/** Since the last time that this was asked of the phone. */
async function hasSaid(phone: Page, text: string): Promise<void> {
  await expect.poll(() => phone.evaluate(() => statusLines.join('\n'))).toContain(text);
  await phone.evaluate(() => statusLines.splice(0));
}

const callOf = (phone: Page) => phone.getByRole('dialog', { name: '通话', exact: true });
const says = (phone: Page, text: string) => expect(callOf(phone)).toContainText(text);
const loudness = (phone: Page, singer: Person) =>
  expect.poll(() => phone.evaluate(pitch => probe.loudness(pitch), PITCHES[singer]));
const liveTracks = (phone: Page) => expect.poll(() => phone.evaluate(() => probe.liveTracks()));

/** From the room that is open. */
async function call(phone: Page, how: '语音通话' | '视频通话'): Promise<void> {
  await pressLast(phone, '更多功能');
  await pressLast(phone, '通话');
  await pressLast(phone, how);
}

test('two hear each other, a third finds them busy, and the line in the chat calls again', async ({
  singer,
}) => {
  const [zhang, li, wang] = await Promise.all([singer('张伟'), singer('李娜'), singer('王芳')]);
  await pressLast(li, '新建');
  await pressLast(zhang, '李娜会话');
  await call(zhang, '语音通话');
  await says(li, '邀请你语音通话');
  // Keys that were meant for something else turn nobody away.
  await li.keyboard.press('Enter');
  await pressLast(li, '接听');
  await loudness(li, '张伟').toBeGreaterThan(-50);
  await li.evaluate(() => probe.unplug());
  await liveTracks(li).toBe(1);
  await loudness(zhang, '李娜').toBeGreaterThan(-50);
  await zhang.getByRole('switch', { name: '静音' }).click();
  await loudness(li, '张伟').toBeLessThan(-70);

  await pressLast(wang, '张伟会话');
  await call(wang, '语音通话');
  await hasSaid(wang, '对方忙线中');

  await expect(li.getByRole('timer')).not.toHaveText('00:00');
  await pressLast(li, '挂断');
  await hasSaid(zhang, '通话时长');
  await Promise.all([zhang, li].map(phone => liveTracks(phone).toBe(0)));
  await zhang.getByRole('group', { name: '语音通话结果' }).last().click();
  await pressLast(li, '拒绝');
  await hasSaid(zhang, '对方拒绝接听');
});

test('a screen that goes back while a call rings above it leaves the call alone', async ({
  singer,
}) => {
  const [zhang, li] = await Promise.all([singer('张伟'), singer('李娜')]);
  await li.getByRole('tab', { name: '通讯录' }).click();
  await pressLast(li, '添加好友');
  const search = li.getByPlaceholder('输入手机号或澄语号搜索');
  await search.fill('13800000005');
  await search.press('Enter');
  await li.getByText('陈静').last().click();
  await pressLast(li, '发送');

  await pressLast(zhang, '李娜会话');
  await call(zhang, '语音通话');
  await says(li, '邀请你语音通话');
  await li.getByRole('alertdialog').getByRole('button', { name: '返回' }).click();
  await pressLast(li, '接听');
  await hasSaid(zhang, '00:0');
  await pressLast(zhang, '挂断');
  await expect(search).not.toBeAttached();
});

test('two see each other, also after a break, until one of them reloads the page', async ({
  singer,
}) => {
  const [zhang, li] = await Promise.all([singer('张伟'), singer('李娜')]);
  await li.evaluate(keepSockets);
  const showsFrames = async (phone: Page) => {
    const count = () =>
      phone
        .getByLabel('对方画面')
        .evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames);
    await expect.poll(count).toBeGreaterThan((await count()) + 5);
  };
  await pressLast(zhang, '李娜会话');
  await call(zhang, '视频通话');
  await pressLast(li, '接听');
  await Promise.all([zhang, li].map(showsFrames));

  await li.evaluate(() => sockets.at(-1)?.close());
  await expect.poll(() => li.evaluate(() => sockets.at(-1)?.readyState)).toBe(WebSocket.OPEN);
  await Promise.all([zhang, li].map(showsFrames));
  await pressLast(li, '关闭摄像头');
  await says(zhang, '对方已关闭摄像头');
  await liveTracks(li).toBe(1);
  await pressLast(li, '打开摄像头');
  await pressLast(li, '切换摄像头');
  await expect(callOf(zhang)).not.toContainText('对方已关闭摄像头');
  await showsFrames(zhang);
  await li.evaluate(() => probe.unplug());
  await says(zhang, '对方已关闭摄像头');
  await liveTracks(li).toBe(1);
  await pressLast(li, '打开摄像头');
  await showsFrames(zhang);

  await li.reload();
  await hasSaid(zhang, '通话时长');
  await liveTracks(zhang).toBe(0);

  await pressLast(li, '张伟会话');
  await call(li, '视频通话');
  await says(zhang, '邀请你视频通话');
  await li.reload();
  await hasSaid(zhang, '对方已取消');
});

test('a group call goes on when one declines, who finds what they had begun', async ({
  singer,
}) => {
  const [zhang, li, wang, liu] = await Promise.all([
    singer('张伟'),
    singer('李娜'),
    singer('王芳'),
    singer('刘洋'),
  ]);
  await pressLast(liu, `${GROUP_NAME}会话`);
  await liu.getByLabel('消息输入框').pressSequentially('@');
  await pressLast(liu, '多选');
  await pressLast(zhang, `${GROUP_NAME}会话`);
  await pressLast(zhang, '更多功能');
  await pressLast(zhang, '通话');
  await pressLast(liu, '拒绝');
  await expect(liu.getByRole('button', { name: '确定(0人)' })).toBeVisible();
  await Promise.all([li, wang].map(phone => pressLast(phone, '接听')));
  await loudness(li, '张伟').toBeGreaterThan(-50);
  await loudness(li, '王芳').toBeGreaterThan(-50);
  await loudness(li, '李娜').toBeLessThan(-70);

  await pressLast(wang, '挂断');
  await loudness(zhang, '王芳').toBeLessThan(-70);
  await loudness(zhang, '李娜').toBeGreaterThan(-50);
  await pressLast(zhang, '挂断');
  await expect(callOf(li)).toBeHidden();
});

test('a refused microphone and an unanswered call end on both phones', async ({ singer }) => {
  const [zhang, li] = await Promise.all([singer('张伟'), singer('李娜')]);
  await li.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () =>
      Promise.reject(new DOMException('', 'NotAllowedError'));
  });
  await pressLast(zhang, '李娜会话');
  await call(zhang, '语音通话');
  await pressLast(li, '接听');
  await hasSaid(li, '麦克风权限未开启');
  await expect(callOf(zhang)).toBeHidden();
  await liveTracks(zhang).toBe(0);

  // The minute of ringing is short on this phone.
  await zhang.evaluate(() => {
    window.setTimeout = new Proxy(setTimeout, {
      apply: (real, _, [task, delay]) => real(task, delay === 62_000 ? 1000 : delay),
    });
  });
  await call(zhang, '语音通话');
  await Promise.all([hasSaid(zhang, '对方无应答'), hasSaid(li, '对方已取消')]);
});

test('a persona listens, answers aloud, is interrupted, and gives way to a call', async ({
  singer,
  service,
}) => {
  const { context } = service;
  const own = context.accounts.byPhone(PEOPLE.张伟)?.id ?? '';
  personasOf(context).create(own, 'character', readDetails({ name: '小澄' }));
  const [zhang, li] = await Promise.all([singer('张伟'), singer('李娜')]);
  const sing = (isSinging: boolean) =>
    zhang.evaluate(on => Object.assign(probe, on) && 0, { isSinging });
  await sing(false);
  await zhang.getByRole('tab', { name: '通讯录' }).click();
  await zhang.getByText('小澄', { exact: true }).filter({ visible: true }).click();
  await pressLast(zhang, '语音视频');
  await liveTracks(zhang).toBe(1);
  await expect(zhang.getByText('连接中...')).toBeHidden();

  await sing(true);
  await hasSaid(zhang, '聆听中...');
  await sing(false);
  await hasSaid(zhang, '【演示回复】');
  await loudness(zhang, '张伟').toBeGreaterThan(-70);
  await pressLast(zhang, '取消静音');
  await sing(true);
  await hasSaid(zhang, '聆听中...');
  await pressLast(zhang, '文字记录');
  await expect(zhang.getByText(/^（演示：听到/).first()).toBeVisible();

  // A message's banner leads away: nobody listens under another screen.
  await pressLast(li, '张伟会话');
  await li.getByLabel('消息输入框').fill('在吗？');
  await pressLast(li, '发送');
  await pressLast(zhang, '李娜：在吗？');
  await liveTracks(zhang).toBe(0);
  await zhang.goBack();
  await liveTracks(zhang).toBe(1);

  await call(li, '语音通话');
  await pressLast(zhang, '接听');
  await loudness(li, '张伟').toBeGreaterThan(-50);
  await liveTracks(zhang).toBe(1);
  await pressLast(zhang, '挂断');
  await pressLast(zhang, '重试');
  await liveTracks(zhang).toBe(1);
  await pressLast(zhang, '返回');
  await liveTracks(zhang).toBe(0);
});

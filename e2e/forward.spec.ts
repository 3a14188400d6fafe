import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { button, shown } from './support/controls';
import { shareInto } from './support/devices';
import { expect, test, write } from './support/fixtures';

// As most people see the app: here sheets and panels slide.
test.use({ reducedMotion: 'no-preference' });

async function choose(phone: Page, text: string, action: string) {
  await shown(phone, text).last().click({ button: 'right' });
  await button(phone, action).click();
}

async function forwardTo(phone: Page, name: string) {
  await phone.getByRole('checkbox', { name }).click();
  await button(phone, '确定').click();
  await expect(phone.getByRole('alertdialog')).toContainText('已转发给 1 个会话');
  await phone.getByRole('alertdialog').getByRole('button').click();
}

test('three messages are forwarded in the order in which they were written', async ({
  phoneOf,
}) => {
  const [zhang, wang] = await Promise.all([phoneOf('张伟'), phoneOf('王芳')]);
  await button(zhang, '李娜会话').click();
  const written = ['第一条', '第二条', '第三条'];
  for (const text of written) await write(zhang, text);
  await choose(zhang, '第一条', '多选');
  await button(zhang, '选择以下').click();
  await button(zhang, '逐条转发').click();
  await forwardTo(zhang, '王芳');
  await expect(shown(zhang, '已选择 3 条')).toBeVisible();

  await button(wang, '张伟会话').click();
  await expect(shown(wang, /^第.条$/)).toHaveCount(3);
  const isInOrder = async () => {
    const tops = await Promise.all(
      written.map(async text => (await shown(wang, text).boundingBox())?.y ?? 0),
    );
    return tops.every((top, place) => top > (tops[place - 1] ?? 0));
  };
  await expect.poll(isInOrder).toBe(true);
});

test('a shared picture and its note go on as one record, which the receiver opens', async ({
  phoneOf,
}) => {
  const [zhang, wang] = await Promise.all([phoneOf('张伟'), phoneOf('王芳')]);
  await shareInto(
    zhang,
    '首页.jpg',
    'image/jpeg',
    readFileSync('server/im/seed/attachments/home-page.jpg'),
  );
  await button(zhang, '李娜').first().click();
  await zhang.getByRole('textbox', { name: '给朋友留言' }).fill('新的首页');
  await button(zhang, '发送').click();

  await choose(zhang, '新的首页', '多选');
  const marks = zhang.getByRole('checkbox', { name: '选择消息' });
  await expect(zhang.getByRole('checkbox', { checked: true })).toHaveCount(1);
  const tops = await marks.evaluateAll(all => all.map(mark => mark.getBoundingClientRect().y));
  await marks.nth(tops.indexOf(tops.toSorted((a, b) => b - a)[1] ?? 0)).click();
  await button(zhang, '合并转发').click();
  await forwardTo(zhang, '王芳');

  await button(wang, '张伟会话').click();
  await shown(wang, '张伟: [图片]').click();
  await expect(wang.getByRole('heading', { name: '聊天记录' })).toBeVisible();
  await expect(shown(wang, '新的首页')).toBeVisible();
  const picture = button(wang, '查看图片').locator('img').first();
  await expect(picture).not.toHaveJSProperty('naturalWidth', 0);

  // Within another record it opens too, and the way back leads to that one.
  await wang.goBack();
  await choose(wang, '张伟: [图片]', '多选');
  await button(wang, '合并转发').click();
  await forwardTo(wang, '李娜');
  await button(wang, '取消').click();
  await wang.goBack();
  await button(wang, '李娜会话').click();
  await shown(wang, '张伟: [聊天记录]').click();
  await shown(wang, '张伟: [图片]').click();
  await expect(shown(wang, '新的首页')).toBeVisible();
  await wang.goBack();
  await expect(shown(wang, '张伟: [图片]')).toBeVisible();
});

test('a file dropped beside the drawn phone waits across a restart and reaches the group', async ({
  phoneOf,
  service,
}) => {
  const [zhang, wang] = await Promise.all([phoneOf('张伟'), phoneOf('王芳')]);
  const address = zhang.url();
  await zhang.goto(new URL('/phone.html', address).href);
  await shareInto(zhang, '排期.txt', 'text/plain', Buffer.from('周五提测'));
  const drawn = zhang.frameLocator('iframe');
  await expect(drawn.getByRole('heading', { name: '选择发送到' })).toBeVisible();
  await zhang.goto(address);
  await button(zhang, '项目组').first().click();
  await button(zhang, '发送').click();
  await button(wang, '项目组会话').click();
  await expect(shown(wang, '排期.txt')).toBeVisible();

  // From within a chat it goes there, and one that was not sent doesn't come back.
  const dialog = wang.getByRole('dialog', { name: '发送给 项目组' });
  for (const [name, key] of [
    ['草稿.txt', '取消'],
    ['纪要.txt', '发送'],
  ] as const) {
    await shareInto(wang, name, 'text/plain', Buffer.from('周五提测'));
    await expect(dialog).toContainText(name);
    await dialog.getByRole('button', { name: key }).click();
    await expect(shown(wang, '排期.txt')).toBeVisible();
  }
  await expect(shown(zhang, '纪要.txt')).toBeVisible();

  // Nor does a reload ask again about what is on its way.
  const mend = service.faults.onRequest(({ method }) =>
    method === 'PUT' ? { delay: 5000 } : undefined,
  );
  await shareInto(wang, '预算.txt', 'text/plain', Buffer.from('周五提测'));
  await dialog.getByRole('button', { name: '发送' }).click();
  await expect(dialog).toBeHidden();
  mend();
  await wang.reload();
  await expect(shown(zhang, '预算.txt')).toBeVisible();
});

test('a reminder outlasts a reload, and another one is cancelled', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  await phone.clock.install();
  await button(phone, '李娜会话').click();
  for (const text of ['交周报', '订会议室']) {
    await write(phone, text);
    await choose(phone, text, '提醒');
    await button(phone, text === '交周报' ? '1 小时后' : '2 小时后').click();
    await expect(phone.getByRole('dialog')).toBeHidden();
  }
  await button(phone, '更多').click();
  await phone.getByRole('button', { name: '提醒列表' }).click();
  await button(phone, '取消').first().click();
  await expect(shown(phone, '订会议室')).toBeHidden();

  await phone.goto('about:blank');
  await phone.clock.fastForward('03:00:00');
  await phone.goBack();
  await button(phone, '消息助手会话').click();
  await expect(shown(phone, /交周报/)).toHaveCount(1);
  await expect(shown(phone, /订会议室/)).toHaveCount(0);
});

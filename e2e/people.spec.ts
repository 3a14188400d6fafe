import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { answer, button } from './support/controls';
import { holdBeforeCamera } from './support/devices';
import { expect, PEOPLE, signIn, test } from './support/fixtures';

async function choosePicture(phone: Page, buttonName: string, buffer: Buffer): Promise<void> {
  const [chooser] = await Promise.all([
    phone.waitForEvent('filechooser'),
    button(phone, buttonName).click(),
  ]);
  await chooser.setFiles({ name: 'picture.png', mimeType: 'image/png', buffer });
}

test('two people become friends through a code, and a new picture reaches the friend', async ({
  phoneOf,
  service,
}) => {
  const [wang, li] = await Promise.all([phoneOf('王芳'), phoneOf('李娜')]);
  await wang.getByRole('tab', { name: '通讯录' }).click();
  await button(wang, '李娜').click();
  await button(wang, '删除好友').click();
  await answer(wang, '删除');

  await li.getByRole('tab', { name: '我的' }).click();
  await button(li, '我的二维码').click();
  const code = await li.getByRole('img', { name: '我的二维码' }).screenshot();
  await holdBeforeCamera(wang, code);
  await button(wang, '添加好友').click();
  await button(wang, '扫一扫').click();
  await answer(wang, '知道了');
  await expect(wang.getByText('确认向「李娜」发送好友申请？')).toBeVisible();
  await answer(wang, '发送申请');
  await answer(wang, '返回');
  await button(wang, '返回').click();

  await button(li, '返回').click();
  await li.getByRole('tab', { name: '通讯录' }).click();
  await button(li, '新添加的人').click();
  await button(li, '同意').click();
  await expect(button(wang, '李娜')).toBeVisible();

  await button(li, '返回').click();
  await li.getByRole('tab', { name: '我的' }).click();
  const create = { width: 600, height: 600, channels: 3, background: 'blue' } as const;
  const redOnTheRight = sharp({ create }).extend({ right: 600, background: 'red' });
  await choosePicture(li, '更换头像', await redOnTheRight.png().toBuffer());
  await li.getByRole('dialog', { name: '裁剪图片' }).getByRole('application').hover();
  await li.mouse.down();
  await li.mouse.move(0, 300, { steps: 4 });
  await li.mouse.up();
  await button(li, '选取').click();
  await expect(li.getByText('头像更新成功')).toBeVisible();
  await expect(button(wang, '李娜').locator('img')).toHaveJSProperty('naturalWidth', 750);
  const stored = await fetch(service.context.accounts.byPhone(PEOPLE.李娜)?.avatar ?? '');
  const [red] = (await sharp(await stored.arrayBuffer()).stats()).channels;
  expect(red?.mean).toBeGreaterThan(240);
});

test('a changed password keeps this phone signed in, and signs in', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('刘洋');
  await phone.getByRole('tab', { name: '我的' }).click();
  for (const name of ['设置', '账号与安全', '密码']) await button(phone, name).click();
  await expect(phone.getByRole('dialog').locator('img')).toBeAttached();
  await phone.getByPlaceholder('图形验证码').fill(service.captchaAnswer() ?? '');
  await button(phone, '发送验证码').click();
  await answer(phone, '确定');
  await phone.getByPlaceholder('短信验证码').fill(service.lastSmsCode('13800000004') ?? '');
  await phone.getByPlaceholder('请输入新密码').fill('new secret');
  await phone.getByPlaceholder('请确认新密码').fill('new secret');
  await phone.keyboard.press('Enter');
  await expect(phone.getByText('密码修改成功，已自动登录')).toBeVisible();
  await answer(phone, '确定');

  await button(phone, '返回').click();
  await button(phone, '退出登录').click();
  await answer(phone, '退出登录');
  await signIn(phone, '刘洋', 'new secret');
});

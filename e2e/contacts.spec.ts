import { button } from './support/controls';
import { expect, test } from './support/fixtures';

test('two people part, find each other again and go on writing', async ({ phoneOf }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  for (const phone of [zhang, li]) await phone.getByRole('tab', { name: '通讯录' }).click();

  await zhang.getByRole('button', { name: '李娜' }).click();
  await zhang.getByRole('button', { name: '删除好友' }).click();
  await zhang.getByRole('alertdialog').getByRole('button', { name: '删除' }).click();
  for (const [phone, gone] of [
    [zhang, '李娜'],
    [li, '张伟'],
  ] as const) {
    await expect(phone.getByRole('button', { name: '王芳' })).toBeVisible();
    await expect(phone.getByRole('button', { name: gone })).toBeHidden();
  }

  await zhang.getByRole('button', { name: '添加好友' }).click();
  await zhang.getByRole('searchbox').fill('lina_test');
  await zhang.getByRole('searchbox').press('Enter');
  await zhang.getByRole('button', { name: '李娜' }).click();
  await zhang.getByPlaceholder('你好，我想加你为好友').fill('我换手机了');
  await zhang.getByRole('button', { name: '发送' }).click();
  await zhang.getByRole('alertdialog').getByRole('button', { name: '返回' }).click();

  await expect(li.getByRole('tab', { name: '通讯录' })).toContainText('1');
  await li.getByRole('button', { name: '新添加的人' }).click();
  await expect(li.getByText('我换手机了')).toBeVisible();
  await li.getByRole('button', { name: '同意' }).click();
  await expect(li.getByText('已添加')).toBeVisible();

  await button(zhang, '李娜').click();
  await zhang.getByRole('button', { name: '发消息' }).click();
  await zhang.getByLabel('消息输入框').fill('又见面了');
  await zhang.getByRole('button', { name: '发送' }).click();

  // The banner of his message may show, and has his name too.
  await button(li, '张伟').click();
  await li.getByRole('button', { name: '发消息' }).click();
  await expect(li.getByText('又见面了').last()).toBeVisible();
  await li.getByLabel('消息输入框').fill('欢迎回来');
  await li.getByRole('button', { name: '发送' }).click();
  await expect(zhang.getByText('欢迎回来').last()).toBeVisible();
});

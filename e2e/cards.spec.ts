import { expect, test, write } from './support/fixtures';

test('an interactive card changes with its buttons, and stays changed', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  const button = (name: string) => phone.getByRole('button', { name, exact: true });
  await button('运营助手会话').click();
  await button('周日').click();
  await expect(phone.getByText(/^将提交：周日/)).toBeVisible();
  await phone.getByRole('textbox', { name: '忌口或其他备注' }).fill('不吃辣');
  await button('报名').click();
  await expect(phone.getByText('已报名')).toBeVisible();
  await expect(phone.getByText('不吃辣')).toBeVisible();

  await phone.reload();
  await button('运营助手会话').click();
  await button('重新填写').click();
  await expect(phone.getByText('报名中')).toBeVisible();
});

test('an approval card opens its page signed in on any phone, a schedule card its schedule', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await phone.getByRole('button', { name: '消息助手会话' }).click();
  await phone.getByRole('button', { name: '请假申请' }).click();
  await expect(phone.frameLocator('iframe').getByText('家中有事')).toBeVisible();
  await phone.goBack();
  await phone.getByRole('button', { name: /季度规划/ }).click();
  await expect(phone.getByRole('heading', { name: '日程详情' })).toBeVisible();
  await expect(phone.getByText('三楼会议室').filter({ visible: true })).toHaveCount(1);
});

test('customer service answers, hands over to a person and is rated', async ({ phoneOf }) => {
  const phone = await phoneOf('李娜');
  const button = (name: string) => phone.getByRole('button', { name, exact: true });
  await button('张伟会话').waitFor();
  await phone.getByRole('tab', { name: '我的' }).click();
  await button('帮助').click();
  await button('联系客服').click();
  await write(phone, '怎么撤回消息');
  await expect(phone.getByText('两分钟内可以撤回').last()).toBeVisible();
  await button('转人工').click();
  await expect(phone.getByText('小满', { exact: true })).toBeVisible();

  await phone.reload();
  await button('澄语客服会话').click();
  await button('结束会话').click();
  await button('评分 4 星').click();
  await expect(phone.getByText('感谢您的评价')).toBeVisible();
});

test('emoji go where the caret is, also into a word that is being composed', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  const button = (name: string) => zhang.getByRole('button', { name, exact: true });
  await button('李娜会话').click();
  const input = zhang.getByRole('textbox', { name: '消息输入框' });
  await input.fill(`！ ${service.httpUrl}/pages/guide`);
  await input.press('Control+Home');
  const keyboard = await zhang.context().newCDPSession(zhang);
  await keyboard.send('Input.imeSetComposition', {
    text: '你好',
    selectionStart: 2,
    selectionEnd: 2,
  });
  await button('表情').click();
  await button('嘿嘿').click();
  const before = await input.inputValue();
  await button('花痴').hover();
  await zhang.mouse.down();
  await expect(input).not.toHaveValue(before);
  await zhang.mouse.up();
  await expect(input).toBeFocused();
  await input.click();
  await expect(button('花痴')).toBeHidden();

  // Other programs can read what is cut, and here it comes back as it was.
  await zhang.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await input.press('Control+A');
  await input.press('Control+X');
  await expect(input).toHaveValue('');
  expect(await zhang.evaluate(() => navigator.clipboard.readText())).toContain('你好😀😍！');
  await input.press('Control+V');
  await button('发送').click();

  await li.getByRole('button', { name: '张伟会话' }).click();
  const message = li.getByRole('group', { name: '张伟' }).filter({ hasText: '你好！ http' });
  await expect(message.getByRole('button', { name: '使用指南' })).toBeVisible();
  const pictures = message.locator('img[src*="/emoji/"]');
  await expect(pictures).toHaveCount(2);
  const widths = await pictures.evaluateAll(all => all.map(({ clientWidth }) => clientWidth));
  expect(widths).toEqual([24, 64]);
});

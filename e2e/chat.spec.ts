import type { Page } from '@playwright/test';
import { button, press } from './support/controls';
import { expect, type Person, test, untilTaken, write } from './support/fixtures';

const openChat = (phone: Page, name: Person | '项目组') =>
  phone.getByRole('button', { name: `${name}会话` }).click();

/** The conversation list stays behind the chat, with the same words in it. */
const bubble = (phone: Page, text: string) =>
  phone.getByText(text, { exact: true }).filter({ visible: true }).last();

test('two people write to each other, quote, recall and delete', async ({ phoneOf }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openChat(zhang, '李娜');
  await write(zhang, '晚上一起吃饭吗？');

  const conversation = li.getByRole('button', { name: '张伟会话' });
  await expect(conversation).toContainText('晚上一起吃饭吗？');
  await expect(conversation.getByText('1', { exact: true })).toBeVisible();
  await conversation.click();
  await bubble(li, '晚上一起吃饭吗？').click({ button: 'right' });
  await li.getByRole('button', { name: '引用' }).click();
  await write(li, '好，七点');
  await expect(bubble(zhang, '好，七点')).toBeVisible();

  await write(zhang, '写错了');
  await expect(bubble(li, '写错了')).toBeVisible();
  await bubble(zhang, '写错了').click({ button: 'right' });
  await zhang.getByRole('button', { name: '撤回' }).click();
  await expect(bubble(li, '写错了')).toBeHidden();

  await bubble(li, '好，七点').click({ button: 'right' });
  await li.getByRole('button', { name: '删除' }).click();
  await li.getByRole('alertdialog').getByRole('button', { name: '确定' }).click();
  await expect(bubble(li, '好，七点')).toBeHidden();
  await expect(bubble(zhang, '好，七点')).toBeVisible();

  await li.getByRole('button', { name: '返回' }).click();
  await expect(conversation).toBeVisible();
  await expect(conversation.getByText(/^\d+$/)).toHaveCount(0);
});

test('what is written offline arrives once, and in the same order on both phones', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openChat(li, '张伟');
  await openChat(zhang, '李娜');
  await zhang.context().setOffline(true);
  const written = ['第一条', '第二条', '第三条', '第四条'];
  for (const text of written) await write(zhang, text);
  await expect(bubble(zhang, '第四条')).toBeVisible();
  await expect(bubble(li, '第一条')).toBeHidden();
  await write(li, '第零条');
  await untilTaken(service, '第零条');

  await zhang.context().setOffline(false);
  await expect(bubble(li, '第四条')).toBeVisible();
  // The list uses its rows again: their order in the page says nothing.
  const fromTheTop = (phone: Page) =>
    phone
      .getByText(/^第.条$/)
      .filter({ visible: true })
      .evaluateAll(all =>
        all
          .toSorted((a, b) => a.getBoundingClientRect().y - b.getBoundingClientRect().y)
          .map(({ textContent }) => textContent),
      );
  for (const phone of [li, zhang]) {
    await expect.poll(() => fromTheTop(phone)).toEqual(['第零条', ...written]);
  }
});

test('a mention reaches a colleague in the group', async ({ phoneOf }) => {
  const [zhang, wang] = await Promise.all([phoneOf('张伟'), phoneOf('王芳')]);
  await openChat(zhang, '项目组');
  await zhang.getByRole('textbox', { name: '消息输入框' }).pressSequentially('@王');
  await zhang.getByRole('dialog').getByRole('button', { name: /王芳/ }).click();
  await expect(zhang.getByRole('textbox', { name: '消息输入框' })).toBeFocused();
  await zhang.getByRole('textbox', { name: '消息输入框' }).pressSequentially('请看一下');
  await zhang.keyboard.press('Enter');
  await openChat(wang, '项目组');
  await expect(bubble(wang, '@王芳 请看一下')).toBeVisible();

  // At the same place as before, and before a sentence that is written already.
  await zhang.keyboard.type('明天谁来');
  await zhang.keyboard.press('Home');
  await zhang.keyboard.type('@');
  await zhang.getByRole('dialog').getByRole('button', { name: /王芳/ }).first().click();
  await expect(zhang.getByRole('textbox', { name: '消息输入框' })).toBeFocused();
  await zhang.keyboard.type('问一下');
  await expect(zhang.getByRole('textbox', { name: '消息输入框' })).toHaveValue(
    '@王芳 问一下明天谁来',
  );

  // Whoever comes back to it writes on at its end.
  await zhang.getByRole('button', { name: '返回' }).click();
  await openChat(zhang, '项目组');
  await expect(zhang.getByRole('textbox', { name: '消息输入框' })).toBeFocused();
  await zhang.keyboard.type('值班');
  await expect(zhang.getByRole('textbox', { name: '消息输入框' })).toHaveValue(/明天谁来值班$/);
});

test('messages are alive under an open panel, and hold still under an open menu', async ({
  phoneOf,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openChat(zhang, '李娜');
  await openChat(li, '张伟');
  await write(zhang, '说定了');
  await expect(bubble(li, '说定了')).toBeVisible();
  await bubble(li, '说定了').click({ button: 'right' });
  await expect(button(li, '转发')).toBeVisible();
  const place = await bubble(li, '说定了').boundingBox();
  await write(zhang, '见 https://a.example/x，谢谢');
  await expect(bubble(zhang, '见 https://a.example/x，谢谢')).toBeVisible();
  await expect(zhang.getByText('发送中...')).toBeHidden();
  expect(await bubble(li, '说定了').boundingBox()).toEqual(place);
  await li.keyboard.press('Escape');

  await button(li, '表情').click();
  await li.getByRole('tab', { name: '旗帜' }).click();
  await li.getByRole('link', { name: 'https://a.example/x', exact: true }).click();
  await expect(button(li, '表情')).toBeHidden();
  await button(li, '返回').last().click();
  await bubble(li, '说定了').click();
  await expect(li.getByRole('tab', { name: '旗帜' })).toBeHidden();
  await button(li, '表情').click();
  await expect(li.getByRole('tab', { name: '旗帜', selected: true })).toBeInViewport();
});

test('whoever reads older messages stands there still after a look at a profile and another chat', async ({
  phoneOf,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openChat(zhang, '李娜');
  await openChat(li, '张伟');
  const newest = bubble(li, '已经打印好了');
  await newest.hover();
  await expect(async () => {
    await li.mouse.wheel(0, -300);
    await expect(newest).not.toBeInViewport({ timeout: 500 });
  }).toPass();
  const place = await newest.boundingBox();
  await press(li, '更多', '设置备注、标签、描述');
  await li.getByRole('textbox', { name: '请输入备注' }).fill('伟哥');
  await press(li, '确定');
  await write(zhang, '你看一下');
  await button(li, '伟哥：你看一下').click();
  await bubble(li, '你看一下').waitFor();
  await button(li, '返回').last().click();
  await button(li, '返回').last().click();
  await expect.poll(() => newest.boundingBox()).toEqual(place);
});

test('a swipe shows what can be done with a conversation, and opens nothing', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  const conversation = phone.getByRole('button', { name: '李娜会话' });
  const hide = phone.getByRole('button', { name: '不显示' });
  const swipe = async () => {
    await conversation.hover();
    const { y = 0, height = 0 } = (await conversation.boundingBox()) ?? {};
    await phone.mouse.down();
    await phone.mouse.move(0, y + height / 2, { steps: 10 });
    await phone.mouse.up();
  };

  await swipe();
  await expect(hide).toBeVisible();
  // What is left of the row: a tap on it closes it.
  await conversation.click({ position: { x: 240, y: 30 }, force: true });
  await expect(hide).toBeHidden();
  await swipe();
  await hide.click();
  await expect(conversation).toBeHidden();
  await expect(phone.getByRole('tab', { name: '首页' })).toBeVisible();
});

test('what was sent just before the app ended is not lost', async ({ phoneOf }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openChat(zhang, '李娜');
  const texts = ['马上没电了', '晚点再说', '拜拜'];
  for (const text of texts) await write(zhang, text);
  await zhang.reload();
  await openChat(li, '张伟');
  await expect(bubble(li, '拜拜')).toBeVisible();
  for (const text of texts) {
    await expect(li.getByText(text, { exact: true }).filter({ visible: true })).toHaveCount(1);
  }
});

test('with keys, the focus stays in the room as its panel and its selection come and go', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  const button = (name: string) => phone.getByRole('button', { name, exact: true });
  const input = phone.getByRole('textbox', { name: '消息输入框' });
  await openChat(phone, '李娜');
  await write(phone, '用键盘写的');
  await button('更多功能').press('Enter');
  await expect(button('更多功能')).toBeFocused();
  await button('相册').press('Escape');
  await expect(input).toBeFocused();

  await bubble(phone, '用键盘写的').click({ button: 'right' });
  await button('多选').click();
  await button('逐条转发').press('Escape');
  await expect(input).toBeFocused();
});

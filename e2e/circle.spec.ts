import type { Page } from '@playwright/test';
import { button, pullDown } from './support/controls';
import { expect, test, write } from './support/fixtures';
import { expectGlimpse } from './support/glimpse';

async function openFromMine(phone: Page, row: RegExp): Promise<void> {
  await phone.getByRole('tab', { name: '我的' }).click();
  await button(phone, row).click();
}

test('a post reaches the chosen friend only, and its author hears of the comment', async ({
  phoneOf,
}) => {
  const [author, chosen, other] = [
    await phoneOf('刘洋'),
    await phoneOf('李娜'),
    await phoneOf('王芳'),
  ];
  const postOn = (phone: Page) => phone.getByRole('article').filter({ hasText: '悄悄话' });

  await openFromMine(chosen, /^圈子/);
  await expect(chosen.getByRole('article').first()).toBeVisible();
  await openFromMine(author, /^圈子/);
  await button(author, '发布动态').click();
  await author.getByRole('textbox', { name: '动态内容' }).fill('一句悄悄话');
  const chooser = author.waitForEvent('filechooser');
  await button(author, '选择图片或视频').click();
  await (await chooser).setFiles('assets/icon.png');
  await expect(button(author, '移除 icon.png')).toBeVisible();
  await author.getByRole('radio', { name: '仅指定好友' }).click();
  await author.getByRole('checkbox', { name: '李娜' }).click();
  await button(author, '确定').click();
  await expect(author.getByRole('radio', { name: '仅指定好友 (1人)' })).toBeChecked();
  await button(author, '发布').click();
  await expect(postOn(author).getByRole('button', { name: '查看图片 1' })).toBeVisible();

  await openFromMine(other, /^圈子/);
  await expect(other.getByRole('article').first()).toBeVisible();
  await expect(postOn(other)).toHaveCount(0);

  await pullDown(chosen);
  await postOn(chosen).getByRole('button', { name: '评论' }).click();
  await chosen.getByRole('textbox', { name: '评论内容' }).fill('收到');
  await button(chosen, '发送评论').click();
  await expect(postOn(chosen)).toContainText('李娜：收到');

  await button(author, '圈子消息').click();
  await button(author, '李娜').filter({ hasText: '评论了你的动态' }).click();
  await expect(postOn(author)).toContainText('李娜：收到');
  await button(author, '删除动态').click();
  await button(author, '删除').click();
  await expect(author.getByRole('heading', { name: '圈子消息' })).toBeVisible();

  // It is still open on the friend's phone.
  const like = postOn(chosen).getByRole('button', { name: '点赞' });
  await expectGlimpse(chosen, '动态不存在或已不可见', () => like.click());
  await expect(postOn(chosen)).toHaveCount(0);
});

test('two who wait are matched, and begin to chat', async ({ phoneOf }) => {
  const [one, other] = [await phoneOf('王芳'), await phoneOf('刘洋')];
  for (const phone of [one, other]) {
    await openFromMine(phone, /^奇遇/);
    await phone.getByRole('radio', { name: '女' }).click();
    await button(phone, '出生年月').click();
    await button(phone, /^完成/).click();
    await button(phone, '确认并开始奇遇').click();
  }
  for (const phone of [one, other]) await button(phone, '开始聊天').click();
  await write(one, '真巧');
  await expect(other.getByText('真巧').last()).toBeVisible();
});

test('a quiz that is failed and then passed leads into the group', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  const answer = async (text: string) => {
    await phone.getByRole('textbox', { name: '答案' }).fill(text);
    await button(phone, '提交').click();
  };
  await openFromMine(phone, /^群组广场/);
  await button(phone, '天文观星社').click();

  for (const planets of ['9', '8']) {
    await button(phone, '答对入群').click();
    await answer('月球');
    await expect(phone.getByText('第 2 / 2 题')).toBeVisible();
    await answer(planets);
    if (planets === '8') break;
    await expect(phone.getByText('与这个群无缘')).toBeVisible();
    await button(phone, '返回群详情').click();
  }
  await expect(phone.getByText('张伟加入了群聊').last()).toBeVisible();
  await button(phone, '返回').click();
  await expect(button(phone, '进入群聊')).toBeVisible();
});

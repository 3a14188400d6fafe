/** Favourites, and the search of what is on the phone. */
import type { Page } from '@playwright/test';
import { button, press, shown } from './support/controls';
import { expect, signIn, test, untilKeptWhole, write } from './support/fixtures';
import { reachNavigator } from './support/navigator';

const tab = (phone: Page, name: string) => phone.getByRole('tab', { name, exact: true });

async function openFavorites(phone: Page): Promise<void> {
  await tab(phone, '我的').click();
  await button(phone, '收藏').click();
}

async function search(phone: Page, keyword: string): Promise<void> {
  await phone.getByRole('searchbox').fill(keyword);
  await phone.keyboard.press('Enter');
}

test('a message is kept, found, sent, deleted and kept again', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  const text = '访客密码在前台';
  const keep = async () => {
    await shown(phone, text).click({ button: 'right' });
    await button(phone, '收藏').click();
    await expect(shown(phone, '⭐')).toBeVisible();
  };
  await button(phone, '李娜会话').click();
  await write(phone, text);
  await keep();
  await button(phone, '返回').click();

  await button(phone, '王芳会话').click();
  await button(phone, '更多功能').click();
  await button(phone, '收藏').click();
  await button(phone, text).click();
  await expect(shown(phone, '选择收藏')).toBeHidden();
  await expect(shown(phone, text)).toBeVisible();
  await button(phone, '返回').click();

  await openFavorites(phone);
  await phone.getByRole('searchbox').fill('访客');
  await expect(shown(phone, '共 1 条收藏')).toBeVisible();
  await button(phone, text).click({ button: 'right' });
  await button(phone, '删除收藏').click();
  await expect(shown(phone, '暂无收藏相关内容')).toBeVisible();
  await button(phone, '返回').click();

  await tab(phone, '首页').click();
  await button(phone, '李娜会话').click();
  await keep();
});

test('a note survives a failed save and a tap beside it, and is read and edited', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('李娜');
  await openFavorites(phone);
  await button(phone, '新建笔记').click();
  await phone.getByPlaceholder('输入笔记标题').fill('回归要点');
  await phone.getByPlaceholder('支持 Markdown 格式').fill('先测 **登录**');
  await phone.context().setOffline(true);
  await button(phone, '保存').click();
  await expect(shown(phone, '保存失败')).toBeVisible();
  await button(phone, '确定').click();
  await phone.context().setOffline(false);
  await phone.mouse.click(195, 10);
  await button(phone, '继续编辑').click();
  await button(phone, '保存').click();

  await button(phone, '回归要点').click();
  await expect(shown(phone, '登录')).toHaveCSS('font-weight', '700');
  await button(phone, '编辑笔记').click();
  await phone.getByPlaceholder('输入笔记标题').fill('冒烟要点');
  await button(phone, '保存').click();
  await expect(phone.getByRole('heading', { name: '冒烟要点' })).toBeVisible();
  await button(phone, '关闭').click();
  await expect(button(phone, '冒烟要点')).toBeVisible();
  await button(phone, '新建笔记').click();
  await expect(phone.getByPlaceholder('输入笔记标题')).toHaveValue('');
});

test('an old message is found and opened, also offline, but not by the next account', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  await button(phone, '搜索会话').click();
  await phone.getByRole('searchbox').fill('项目');
  await expect(button(phone, '项目组')).toBeVisible();
  await expect(tab(phone, '全部')).toBeHidden();
  await button(phone, '清除搜索').click();
  await expect(phone.getByRole('searchbox')).toBeFocused();

  // A new phone first has to get the message, and the room in which it will show.
  await search(phone, 'release-3.2');
  await expect(button(phone, /^刘洋 · 项目组/)).toBeVisible();
  await untilKeptWhole(phone, service);
  await phone.context().setOffline(true);
  await search(phone, '代码分支');
  await button(phone, '查看全部聊天记录').click();
  await button(phone, /^刘洋 · 项目组/).click();
  await expect(phone.getByRole('heading', { name: /^项目组/ })).toBeVisible();
  const found = shown(phone, '收到，代码分支已经建好了，叫 release-3.2');
  await expect(found).toBeInViewport();
  await phone.context().setOffline(false);
  await button(phone, '返回').click();
  // Something else opens above the room while it still loads.
  await reachNavigator(phone);
  await button(phone, /^刘洋 · 项目组/).evaluate((hit: HTMLElement) => {
    hit.click();
    window.appNavigator.navigate('Settings');
  });
  await press(phone, '返回');
  await expect(found).toBeInViewport();
  await press(phone, '返回');
  await search(phone, '法务说还差');
  await expect(button(phone, /^李娜：法务说还差/).first()).toBeVisible();
  await button(phone, '取消').click();

  await tab(phone, '我的').click();
  await shown(phone, '设置').click();
  await button(phone, '退出登录').click();
  await phone.getByRole('alertdialog').getByRole('button', { name: '退出登录' }).click();
  await signIn(phone, '王芳');
  await button(phone, '搜索会话').click();
  await search(phone, '法务说还差');
  await expect(shown(phone, '未找到"法务说还差"相关结果')).toBeVisible();
  await button(phone, '取消').click();
  await openFavorites(phone);
  await expect(shown(phone, '暂无收藏')).toBeVisible();
});

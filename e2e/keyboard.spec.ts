/** Dialogs, sheets and menus for quick hands: by keys alone, and without a pause for their animations. */
import type { Locator } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { openScreen, reachNavigator } from './support/navigator';

test('a dialog has the keys from its first moment to its last, and gives the focus back', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await reachNavigator(phone);
  await openScreen(phone, 'EditProfile');
  const row = phone.getByRole('button', { name: '昵称' });
  const dialog = phone.getByRole('dialog', { name: '修改昵称' });
  const field = dialog.getByRole('textbox');
  const alert = phone.getByRole('alertdialog');
  const { keyboard } = phone;

  await row.press('Enter');
  await keyboard.type('x');
  await keyboard.press('Escape');
  await expect(row).toBeFocused();

  // While the last one still fades.
  await keyboard.press('Enter');
  await expect(field).toHaveValue('张伟');
  await keyboard.press('Shift+Tab');
  await expect(dialog.getByRole('button', { name: '确定' })).toBeFocused();
  await keyboard.press('Tab');
  await expect(field).toBeFocused();

  await field.fill('');
  await keyboard.press('Enter');
  await expect(alert).toContainText('昵称不能为空');
  await keyboard.press('Escape');
  await expect(alert).toBeHidden();

  await field.fill('张小伟');
  await keyboard.press('Enter');
  await expect(alert).toContainText('昵称修改成功');
  await keyboard.press('Enter');
  await expect(row).toBeFocused();
});

test('back from a screen that a menu opened, the focus is on the menu’s button', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  const button = phone.getByRole('button', { name: '新建' });
  await button.press('Enter');
  await expect(phone.getByRole('dialog').getByRole('button').first()).toBeFocused();
  await phone.keyboard.press('Enter');
  await phone.getByRole('button', { name: '返回' }).press('Enter');
  await expect(button).toBeFocused();
});

test('the space bar opens a tab', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  await phone.getByRole('tab', { name: '我的' }).press('Space');
  await expect(phone.getByRole('heading', { name: '我的' })).toBeVisible();
});

test('a double click that closes a dialog or an alert presses nothing beneath it', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await reachNavigator(phone);
  await openScreen(phone, 'Settings');
  const beneath = await phone.evaluateHandle(() => {
    const clicks: string[] = [];
    document.getElementById('root')?.addEventListener('click', ({ target }) => {
      clicks.push((target as HTMLElement).textContent);
    });
    return clicks;
  });

  for (const [row, answer] of [
    ['退出登录', '取消'],
    ['外观', '浅色'],
  ]) {
    await phone.getByRole('button', { name: row }).click();
    await beneath.evaluate(clicks => clicks.splice(0));
    await phone.getByRole('button', { name: answer, exact: true }).dblclick({ delay: 30 });
    expect(await beneath.jsonValue(), row).toEqual([]);
  }
});

test('a double click presses nothing on the sheet, the alert or the screen that it opens', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await reachNavigator(phone);
  await openScreen(phone, 'Settings');
  const clickAgainOn = async (target: Locator) => {
    await target.hover({ position: { x: 20, y: 20 } });
    await phone.mouse.down({ clickCount: 2 });
    await phone.mouse.up({ clickCount: 2 });
  };
  for (const [row, role, answer] of [
    ['外观', 'dialog', '关闭弹层'],
    ['退出登录', 'alertdialog', '退出登录'],
  ] as const) {
    await phone.getByRole('button', { name: row }).click();
    const opened = phone.getByRole(role);
    await clickAgainOn(opened.getByRole('button', { name: answer }));
    await expect(opened).toBeVisible();
    await phone.keyboard.press('Escape');
    await expect(opened).toBeHidden();
  }
  await phone.getByRole('button', { name: '账号与安全' }).click();
  await clickAgainOn(phone.getByRole('button', { name: '密码' }));
  await phone.getByRole('button', { name: '手机号' }).click();
  await expect(phone.getByRole('dialog', { name: '修改手机号' })).toBeVisible();
});

import { expect, test } from './support/fixtures';

test('back goes through the pages of an entry, then out of it', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  const page = phone.frameLocator('iframe');
  await phone.getByRole('tab', { name: '应用' }).click();
  await phone.getByRole('tab', { name: '企业' }).click();
  await phone.getByRole('button', { name: '公司公告' }).click();

  const backButtons = [
    () => phone.getByRole('button', { name: '返回' }).click(),
    () => phone.evaluate(() => history.back()), // the browser's own
  ];
  for (const goBack of backButtons) {
    await page.getByRole('link', { name: '会议室使用约定' }).click();
    await expect(page.getByText('擦净白板')).toBeVisible();
    await goBack();
    await expect(page.getByRole('link', { name: '元旦放假安排' })).toBeVisible();
  }

  await phone.getByRole('button', { name: '返回' }).click();
  await expect(phone.getByRole('button', { name: '公司公告' })).toBeVisible();
  await expect(phone.locator('iframe')).toHaveCount(0);
});

test('a link in a message opens in the app; its page may open one of the app’s screens', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  // The same service under a name that makes it another site for the browser.
  const address = `${service.httpUrl.replace('127.0.0.1', 'localhost')}/pages/guide`;
  await phone.getByRole('button', { name: '李娜' }).first().click();
  await phone.getByLabel('消息输入框').fill(`看看这个 ${address}`);
  await phone.getByRole('button', { name: '发送' }).click();
  await phone.getByRole('link', { name: address }).click();

  await expect(phone.getByRole('link', { name: '在浏览器中打开' })).toBeVisible();
  await phone.frameLocator('iframe').getByRole('button', { name: '选择提示音' }).click();
  await expect(phone.getByRole('button', { name: '消息提示音' })).toBeVisible();
});

test('a page in the app turns dark with the system, also while it is open', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  await phone.getByRole('tab', { name: '我的' }).click();
  await phone.getByText('设置', { exact: true }).click();
  await phone.getByText('外观').click();
  await phone.getByRole('button', { name: '跟随系统' }).click();
  await phone.getByRole('button', { name: '返回' }).click();
  await phone.getByRole('tab', { name: '应用' }).click();
  await phone.getByRole('button', { name: '使用指南' }).click();

  const page = phone.frameLocator('iframe').locator('body');
  await expect(page).toHaveCSS('background-color', 'rgb(244, 245, 247)');
  await phone.emulateMedia({ colorScheme: 'dark' });
  await expect(page).toHaveCSS('background-color', 'rgb(10, 11, 13)');
});

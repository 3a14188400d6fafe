import { pickWith } from './support/devices';
import { expect, test } from './support/fixtures';

test('a PDF and a spreadsheet open in the app; where a preview fails there is the copy', async ({
  phoneOf,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await zhang.getByRole('button', { name: '李娜会话' }).click();
  await li.getByRole('button', { name: '张伟会话' }).click();
  const open = async (name: string) => {
    await pickWith(zhang, '文件', `test/documents/${name}`);
    await li.getByRole('group', { name: '张伟' }).getByText(name).click();
  };
  const page = li.frameLocator('iframe');

  await open('report.pdf');
  await expect(page.getByRole('img', { name: '第 1 页' }).locator('canvas')).toBeVisible();
  await li.getByRole('button', { name: '关闭预览' }).click();

  await li.context().route('**/preview/**', route => route.abort());
  await open('budget.xlsx');
  await expect(li.getByText('预览加载失败')).toBeVisible();
  const saving = li.waitForEvent('download');
  await li.getByRole('button', { name: '打开已下载的文件' }).click();
  expect((await saving).suggestedFilename()).toBe('budget.xlsx');
  await li.context().unrouteAll();
  await li.getByRole('button', { name: '重新加载' }).click();
  await expect(page.getByRole('cell', { name: '差旅' })).toBeVisible();
});

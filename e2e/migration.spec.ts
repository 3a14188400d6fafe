import type { Page } from '@playwright/test';
import { press, shown } from './support/controls';
import { expect, test, untilTaken, write } from './support/fixtures';

const button = (phone: Page, name: string) => phone.getByRole('button', { name }).last();

async function openMigration(phone: Page): Promise<void> {
  await phone.getByRole('tab', { name: '我的' }).click();
  await button(phone, '设置').click();
  await button(phone, '聊天记录迁移').click();
}

test('a history moves to the phone that scans the code', async ({ phoneOf, service }) => {
  const old = await phoneOf('张伟');
  await press(old, '李娜会话');
  await write(old, '老地方见');
  await untilTaken(service, '老地方见');
  await press(old, '返回');
  // From now on only the old phone has it.
  service.context.database.exec("DELETE FROM im_message WHERE content = '老地方见'");
  const fresh = await phoneOf('张伟');
  await Promise.all([openMigration(old), openMigration(fresh)]);

  await button(old, '导出到其他设备').click();
  const code = await old.getByRole('img', { name: '二维码' }).screenshot();
  await button(fresh, '从其他设备导入').click();
  await button(fresh, '知道了').click();
  const choosing = fresh.waitForEvent('filechooser');
  await button(fresh, '选择二维码截图').click();
  await (await choosing).setFiles({ name: '截图.png', mimeType: 'image/png', buffer: code });
  await expect(fresh.getByText(/^消息数: [1-9]/)).toBeVisible();
  await fresh.getByRole('switch', { name: '包含文件' }).click();
  await button(fresh, '开始导入').click();

  await expect(fresh.getByText('传输完成')).toBeVisible();
  await expect(old.getByText('传输完成!')).toBeVisible();
  await press(fresh, '返回', '返回');
  await fresh.getByRole('tab', { name: '首页' }).click();
  await press(fresh, '李娜会话');
  await expect(shown(fresh, '老地方见')).toBeVisible();
});

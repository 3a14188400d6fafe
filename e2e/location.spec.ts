import { addressOf } from '../server/maps/city';
import { button } from './support/controls';
import { openTool } from './support/devices';
import { expect, test } from './support/fixtures';

const HERE = { latitude: 30.2741, longitude: 120.1551 };

test('a place is sent once, with its own address, and opens on a map', async ({ phoneOf }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  for (const phone of [zhang, li]) await phone.getByRole('button', { name: '项目组会话' }).click();
  const send = button(zhang, '发送');

  await openTool(zhang, '位置');
  await zhang.getByRole('button', { name: '暂不授权' }).click();
  await expect(zhang.getByText('未授权位置权限')).toBeVisible();
  await send.click();
  const fromZhang = li.getByRole('group', { name: '张伟' });
  await expect(fromZhang.getByText(/^(演示市|39\.908823)/)).toHaveCount(1);

  await zhang.context().grantPermissions(['geolocation']);
  await zhang.context().setGeolocation(HERE);
  await openTool(zhang, '位置');
  await zhang.getByRole('button', { name: '继续授权' }).click();
  const here = zhang.getByText(addressOf(HERE));
  await expect(here).toBeVisible();
  await zhang.mouse.move(100, 300);
  await zhang.mouse.down();
  await zhang.mouse.move(300, 500, { steps: 4 });
  await zhang.mouse.up();
  await expect(here).toBeHidden();
  await zhang.getByRole('button', { name: '重新定位' }).click();
  await zhang.getByRole('button', { name: '继续授权' }).click();
  await expect(here).toBeVisible();
  await send.click();

  await fromZhang.getByText(addressOf(HERE)).click();
  await expect(li.getByTitle(addressOf(HERE))).toBeVisible();
  await expect(li.locator('.leaflet-tile-loaded').first()).toBeVisible();
  await li.getByRole('button', { name: '返回' }).click();
  await expect(fromZhang.getByText(/^(演示市|39\.908823)/)).toHaveCount(2);
});

import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { Page } from '@playwright/test';
import { TypeuEnum } from '../src/im/connection/protocol';
import { answer, press, shown } from './support/controls';
import { expect, test, write } from './support/fixtures';
import { openScreen, reachNavigator } from './support/navigator';

async function beginGroup(phone: Page): Promise<void> {
  await press(phone, '新建');
  await phone.getByText('发起群聊').click();
}

test('a group from its founding to its end, as two phones see it', async ({ phoneOf }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await beginGroup(zhang);
  await zhang.getByRole('checkbox', { name: '王芳' }).click();
  await press(zhang, '确定');
  await expect(zhang.getByRole('heading', { name: '张伟、王芳(2)' })).toBeVisible();

  await press(zhang, '更多');
  await press(zhang, '邀请');
  await expect(zhang.getByRole('checkbox', { name: '王芳' })).toBeDisabled();
  await zhang.getByRole('checkbox', { name: '李娜' }).click();
  await press(zhang, '确定');
  await answer(zhang, '确定');
  await press(li, '张伟、王芳会话');
  await expect(shown(li, '张伟邀请李娜加入了群聊')).toBeVisible();
  await write(li, '我来了');
  await expect(zhang.getByText('我来了').first()).toBeAttached();

  await press(zhang, '群聊名称');
  await zhang.getByPlaceholder('输入新群名').fill('周会');
  await press(zhang, '保存');
  await expect(li.getByRole('heading', { name: '周会(3)' })).toBeVisible();
  await zhang.getByRole('switch', { name: '全员禁言' }).click();
  await expect(li.getByRole('textbox', { name: '消息输入框' })).toBeHidden();

  await press(li, '更多');
  await expect(shown(li, '群成员 (3)')).toBeVisible();
  await press(zhang, '移除成员');
  await zhang.getByRole('checkbox', { name: '李娜' }).click();
  await press(zhang, '移除');
  await expect(shown(zhang, '群成员 (2)')).toBeVisible();
  await expect(shown(li, '群聊不存在')).toBeVisible();
  await press(li, '返回首页');

  // What she said stays hers.
  await press(zhang, '返回');
  await expect(zhang.getByRole('group', { name: '李娜' })).toContainText('我来了');
  await press(zhang, '更多');

  await press(zhang, '解散群聊');
  await answer(zhang, '解散');
  await expect(zhang.getByRole('button', { name: '周会会话' })).toContainText('群主解散了群聊');
  await expect(li.getByRole('button', { name: '周会会话' })).toContainText('移出了群聊');
});

test('two people who enter the same digits become a group', async ({ phoneOf }) => {
  const phones = await Promise.all([phoneOf('张伟'), phoneOf('刘洋')]);
  for (const phone of phones) {
    await beginGroup(phone);
    await press(phone, '面对面建群');
    await phone.getByLabel('第 1 位数字').click();
    await phone.keyboard.type('2a468');
    // Whoever comes first owns the group; the last one waits only for moments.
    if (phone === phones[0]) await expect(shown(phone, '当前数字码')).toBeVisible();
  }
  for (const phone of phones) {
    await expect(phone.getByRole('heading', { name: '张伟、刘洋(2)' })).toBeVisible();
    // The friends from which the group was to be picked are gone.
    await press(phone, '返回');
    await expect(phone.getByRole('tab', { name: '首页' })).toBeVisible();
  }
});

test("a robot's copied command speaks each time it is run", async ({ phoneOf }) => {
  const zhang = await phoneOf('张伟');
  await zhang.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  for (const name of ['项目组会话', '更多', '群消息推送机器人', '添加机器人'])
    await press(zhang, name);
  await zhang.getByPlaceholder('如：CI通知机器人').fill('构建通知');
  await press(zhang, '创建机器人');
  await press(zhang, '复制 cURL');
  const copied = () => zhang.evaluate(() => navigator.clipboard.readText());
  await expect.poll(copied).toContain('/webhook/');

  const command = await copied();
  // Not every machine has the program.
  const script = `uuidgen() { od -An -N8 -tx8 /dev/urandom; }\n${command}\n${command}`;
  await promisify(execFile)('sh', ['-c', script], { env: { ...process.env, no_proxy: '*' } });
  for (const name of ['完成', '返回', '返回']) await press(zhang, name);
  await expect(shown(zhang, '测试消息')).toHaveCount(2);
  await expect(shown(zhang, '构建通知').first()).toBeVisible();
});

test('groups are known while the first synchronisation is under way', async ({
  phoneOf,
  service,
}) => {
  service.faults.onPacket(({ typeu }) =>
    typeu === TypeuEnum.SYNC_DELTA_PAGE ? 'drop' : undefined,
  );
  const zhang = await phoneOf('张伟');
  await reachNavigator(zhang);
  await openScreen(zhang, 'RecommendToFriend', { username: '1', nickname: '陈晨', avatar: '' });
  await expect(shown(zhang, '测试交流群').last()).toBeVisible();
});

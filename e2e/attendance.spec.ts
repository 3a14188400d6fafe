import type { Page } from '@playwright/test';
import { OFFICE } from '../server/attendance/office';
import { press } from './support/controls';
import { expect, test } from './support/fixtures';
import { expectGlimpse } from './support/glimpse';

/** A Monday in Shanghai. The seeded group works from 09:00 to 18:00. */
const at = (time: string) => () => Date.parse(`2035-03-05T${time}+08:00`);
const ACROSS_TOWN = { ...OFFICE.position, latitude: OFFICE.position.latitude + 0.02 };

async function answer(phone: Page, text: string, button = '确定'): Promise<void> {
  const alert = phone.getByRole('alertdialog').filter({ hasText: text });
  await alert.getByRole('button', { name: button }).click();
}

const [PERMISSION_DENIED, POSITION_UNAVAILABLE] = [1, 2];
const failToLocate = (phone: Page, code: number) =>
  phone.evaluate(
    `navigator.geolocation.getCurrentPosition = (_, fail) => fail({ code: ${code}, PERMISSION_DENIED: 1 }); 0`,
  );

async function open(phone: Page, tile: string): Promise<void> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await phone.getByRole('tab', { name: '企业' }).click();
  await press(phone, tile);
}

test('a clock is judged by time and place, and by the rule as it was last saved', async ({
  service,
  phoneOf,
}) => {
  service.context.now = at('09:20');
  const [zhang, wang] = await Promise.all([phoneOf('张伟'), phoneOf('王芳')]);
  await wang.context().grantPermissions(['geolocation']);
  await wang.context().setGeolocation(ACROSS_TOWN);
  await open(wang, '打卡');
  await press(wang, '上班打卡');
  await answer(wang, '当前打卡结果为: 迟到', '取消');
  await expect(wang.getByText('暂无打卡记录')).toBeVisible();

  await open(zhang, '考勤管理');
  await press(zhang, '规则设置');
  await press(zhang, '上班时间');
  await zhang.getByRole('radio', { name: '30 分' }).click();
  await press(zhang, '确定');
  await press(zhang, '保存考勤规则');
  await answer(zhang, '考勤规则已保存');
  await press(wang, '上班打卡');
  await answer(wang, '方式: WiFi 结果: 正常');
  await expect(wang.getByRole('button', { name: '上班打卡' })).toBeDisabled();

  await press(zhang, '规则设置');
  await zhang.getByRole('tab', { name: '打卡方式' }).click();
  await zhang.getByRole('checkbox', { name: 'WiFi打卡' }).click();
  await press(zhang, '保存打卡配置');
  await answer(zhang, '打卡配置已保存');
  await press(wang, '下班打卡');
  await answer(wang, '当前打卡结果为: 外勤', '取消');

  await zhang.getByRole('textbox', { name: '打卡范围' }).fill('3000');
  await press(zhang, '保存打卡配置');
  await answer(zhang, '打卡配置已保存');
  await press(wang, '下班打卡');
  await answer(wang, '当前打卡结果为: 早退', '确认打卡');
  await answer(wang, '方式: GPS定位 结果: 早退');
  await expect(wang.getByText('早退打卡')).toBeVisible();
});

test('a rule that did not load whole can not be saved over', async ({ service, phoneOf }) => {
  const zhang = await phoneOf('张伟');
  await open(zhang, '考勤管理');
  const mend = service.faults.onRequest(({ path }) =>
    path.endsWith('/special-dates') ? { status: 500, body: {} } : undefined,
  );
  const sent: string[] = [];
  zhang.on('request', request => request.method() === 'POST' && sent.push(request.url()));
  await press(zhang, '规则设置');
  await answer(zhang, '获取考勤规则失败');
  const save = zhang.getByRole('button', { name: '保存考勤规则' });
  await expect(save).toBeDisabled();
  await zhang.getByRole('textbox', { name: '弹性晚到' }).press('Enter');
  await zhang.getByRole('tab', { name: '打卡方式' }).click();
  await expect(zhang.getByRole('button', { name: '保存打卡配置' })).toBeDisabled();
  await zhang.getByRole('textbox', { name: '打卡范围' }).press('Enter');

  mend();
  await press(zhang, '取消打卡方式设置');
  await press(zhang, '规则设置');
  await expect(save).toBeEnabled();
  expect(sent.filter(url => url.includes('/rule/'))).toEqual([]);
});

test('a form that is open when a slow switch ends goes with the former company', async ({
  phoneOf,
}) => {
  const zhang = await phoneOf('张伟');
  await open(zhang, '创建企业');
  const switched = Promise.withResolvers<void>();
  await zhang
    .context()
    .route('**/auth/refresh', route => switched.promise.then(() => route.continue()));
  await press(zhang, '切换到 云帆设计');
  await press(zhang, '返回');
  await press(zhang, '考勤管理');
  await press(zhang, '新建考勤组');
  const name = zhang.getByRole('textbox', { name: '考勤组名称' });
  await name.fill('夜班组');
  await expectGlimpse(zhang, '已切换到「云帆设计」', async () => switched.resolve());
  await expect(name).toBeHidden();
  // He only works there.
  await expect(zhang.getByText('仅企业管理员可以进行此操作')).toHaveCount(1);
  await expect(zhang.getByRole('button', { name: '新建考勤组' })).toHaveCount(0);
});

test('a member moves to a new group, and is judged by that one', async ({ phoneOf, service }) => {
  service.context.now = at('15:00');
  const zhang = await phoneOf('张伟');
  await open(zhang, '考勤管理');
  await press(zhang, '成员管理');
  await zhang.getByRole('checkbox', { name: '选择成员张伟' }).click();
  await press(zhang, '批量移除成员');
  await answer(zhang, '确定移除选中的 1 名成员吗？', '确定移除');
  await expect(zhang.getByText('共 5 名成员')).toBeVisible();
  await press(zhang, '完成');

  await press(zhang, '新建考勤组');
  await zhang.getByRole('textbox', { name: '考勤组名称' }).fill('外地组');
  await press(zhang, '保存考勤组');
  await zhang.getByRole('group', { name: '外地组' }).getByText('成员管理').click();
  await press(zhang, '添加成员');
  await zhang.getByRole('checkbox', { name: '选择成员张伟' }).click();
  await press(zhang, '确认添加成员');
  await expect(zhang.getByText('共 1 名成员')).toBeVisible();
  await press(zhang, '完成');

  // It has no place yet, and the office's Wi-Fi means nothing to it.
  await expect(zhang.getByRole('button', { name: '未设置打卡地点' })).toHaveCount(1);
  await press(zhang, '返回');
  await press(zhang, '打卡');
  await press(zhang, '上班打卡');
  await answer(zhang, '权限使用说明', '知道了');
  await answer(zhang, '考勤组还没有设置打卡地点');

  await press(zhang, '返回');
  await press(zhang, '考勤管理');
  await press(zhang, '未设置打卡地点');
  await press(zhang, '地图选点');
  await press(zhang, '确定选点');
  await press(zhang, '保存打卡配置');
  await answer(zhang, '打卡配置已保存');
  await press(zhang, '取消打卡方式设置');
  await press(zhang, '返回');
  await press(zhang, '打卡');
  await zhang.context().grantPermissions(['geolocation']);
  await failToLocate(zhang, POSITION_UNAVAILABLE);
  await press(zhang, '上班打卡');
  await answer(zhang, '当前打卡结果为: 迟到', '确认打卡');
  await answer(zhang, '方式: GPS定位');
});

test('the simulated position stands in for one that is not found, not for one refused', async ({
  service,
  phoneOf,
}) => {
  service.context.now = at('08:50');
  const wang = await phoneOf('王芳');
  await wang.context().grantPermissions(['geolocation']);
  await open(wang, '打卡');
  await failToLocate(wang, POSITION_UNAVAILABLE);
  await press(wang, '上班打卡');
  await answer(wang, '方式: GPS定位 结果: 正常');
  await failToLocate(wang, PERMISSION_DENIED);
  await press(wang, '下班打卡');
  await answer(wang, '当前打卡结果为: 早退', '确认打卡');
  await answer(wang, '方式: WiFi');
});

test('a reminder comes at its time, but not after signing out', async ({ service, phoneOf }) => {
  service.context.now = at('08:40');
  const wang = await phoneOf('王芳');
  // Then the page says it itself.
  await wang.context().clearPermissions();
  await wang.clock.install({ time: service.context.now() });
  // The reminders are set by today's working hours.
  await Promise.all([wang.waitForResponse('**/records/overview'), open(wang, '打卡')]);
  await press(wang, '打卡设置');
  await wang.getByRole('switch', { name: '上下班提醒' }).click();
  const kept = () => wang.evaluate(`localStorage.getItem('attendance-storage')`);
  await expect.poll(kept).toContain('"remindEnabled":1');
  await wang.clock.fastForward('05:00');
  await answer(wang, '距离上班时间还有15分钟');

  await press(wang, '返回');
  await press(wang, '返回');
  await wang.getByRole('tab', { name: '我的' }).click();
  await wang.getByText('设置').filter({ visible: true }).click();
  await press(wang, '退出登录');
  await answer(wang, '退出登录', '退出登录');
  await expect.poll(kept).toBeNull();
  await wang.clock.fastForward(at('17:45:10')() - Number(await wang.evaluate('Date.now()')));
  await wang.getByRole('tab', { name: '密码登录' }).click();
  await expect(wang.getByText('距离下班时间')).toBeHidden();
});

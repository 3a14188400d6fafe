import type { Page } from '@playwright/test';
import { readSheet } from 'read-excel-file/node';
import { companiesOf } from '../server/accounts/companies';
import { sensitiveWordsOf } from '../server/enterprise/sensitiveWords';
import { expect, PEOPLE, test } from './support/fixtures';
import { openScreen, reachNavigator } from './support/navigator';

/** Of the screen in front. */
const button = (phone: Page, name: string) =>
  phone.getByRole('button', { name, exact: true }).last();

async function press(phone: Page, ...names: string[]): Promise<void> {
  for (const name of names) await button(phone, name).click();
}

async function answer(phone: Page, text: string): Promise<void> {
  const alert = phone.getByRole('alertdialog');
  await expect(alert).toContainText(text);
  await alert.getByRole('button', { name: '确定' }).click();
}

/** No request of the phone reaches the service before `meanwhile` is done. */
async function holdRequests(phone: Page, meanwhile: () => Promise<void>): Promise<void> {
  const { promise: isDone, resolve } = Promise.withResolvers<void>();
  await phone.context().route(/\/(api|flowable)\//, route => isDone.then(() => route.continue()));
  await meanwhile();
  resolve();
}

async function openContacts(phone: Page, ...rows: string[]): Promise<void> {
  await phone.getByRole('tab', { name: '通讯录' }).click();
  await press(phone, ...rows);
}

async function openWorkbench(phone: Page, ...tiles: string[]): Promise<void> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await phone.getByRole('tab', { name: '企业' }).click();
  await press(phone, ...tiles);
}

async function addDepartment(phone: Page, name: string): Promise<void> {
  await press(phone, '添加部门');
  await phone.getByRole('textbox', { name: '请输入部门名称' }).fill(name);
  await press(phone, '确定');
}

test('a department is built, people are moved into it, and one of them heads it', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('李娜');
  await openContacts(phone, '部门管理', '成员与部门管理', '部门 研发中心');
  await addDepartment(phone, '平台组');
  await press(phone, '部门 客户端部', '更多管理', '批量移动成员');
  await phone.getByRole('checkbox', { name: '全选（2 人）' }).click();
  await press(phone, '下一步');
  await phone.getByRole('radio', { name: '平台组' }).click();
  await press(phone, '确认移动');
  await answer(phone, '确定将 2 名成员移动到目标部门？');
  await press(phone, '跳转到研发中心');
  await expect(button(phone, '部门 平台组')).toContainText('2人');
  await expect(button(phone, '部门 客户端部')).toContainText('0人');

  await press(phone, '部门 平台组', '更多管理', '设置部门负责人', '吴昊', '确定', '成员 吴昊');
  await expect(phone.getByRole('switch', { name: '部门负责人' })).toBeChecked();
});

test('the customers of who leaves show on the successor’s phone', async ({ phoneOf }) => {
  const [zhang, liu] = await Promise.all([phoneOf('张伟'), phoneOf('刘洋')]);
  await openContacts(zhang, '部门管理', '成员与部门管理', '离职处理', '杨帆');
  await expect(zhang.getByText('「杨帆」名下客户 3 人')).toBeVisible();
  await press(zhang, '转移给刘洋', '确认离职并转移客户');
  await answer(zhang, '客户已转移，成员已标记离职');
  await expect(button(zhang, '成员 杨帆')).toContainText('已离职');

  await openContacts(liu, '我的客户');
  await expect(button(liu, '潘越')).toBeVisible();
});

for (const tile of ['打卡', '审批', '云文档']) {
  test(`who has left and opens ${tile} is told, and finds the company gone`, async ({
    phoneOf,
    service,
  }) => {
    const phone = await phoneOf('刘洋');
    await expect(button(phone, '李娜会话')).toBeVisible();
    await openWorkbench(phone);
    await expect(button(phone, '公司公告')).toBeVisible();
    const companies = companiesOf(service.context);
    const { member } = companies.require(
      service.context.accounts.byPhone(PEOPLE.刘洋)?.id ?? '',
      1001,
    );
    // Else a late request of the start could bring the news before the tile is pressed.
    await holdRequests(phone, async () => {
      companies.save({ ...member, hasResigned: true });
      await press(phone, tile);
    });
    await answer(phone, '你已不是「澄语科技」的成员');
    await phone.reload();
    await openWorkbench(phone, '创建企业');
    await expect(phone.getByText('0 个企业')).toBeVisible();
  });
}

test('the export is a spreadsheet of the customers that the filters leave', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  await openWorkbench(phone, '客户管理');
  await phone.getByRole('tab', { name: '好友和客户' }).click();
  await press(phone, '筛选员工：赵磊');
  await expect(phone.getByText('（赵磊）')).toHaveCount(2);
  const [download] = await Promise.all([phone.waitForEvent('download'), press(phone, '导出')]);
  expect(download.suggestedFilename()).toMatch(/^customer_list_\d+\.xlsx$/);
  expect((await readSheet(await download.path())).map(row => row.slice(0, 3))).toEqual([
    ['客户', '所属员工', '状态'],
    ['曹颖', '赵磊', '好友和客户'],
    ['沈丽', '赵磊', '好友和客户'],
  ]);
});

test('a plain member is refused, and told why', async ({ phoneOf }) => {
  const phone = await phoneOf('刘洋');
  const refusal = '仅企业管理员可以进行此操作';
  await openWorkbench(phone, '客户管理');
  await expect(phone.getByText(refusal)).toBeVisible();
  await press(phone, '导出');
  await answer(phone, refusal);

  await press(phone, '返回', '部门管理', '成员与部门管理');
  await expect(button(phone, '成员 张伟')).toBeVisible();
  await expect(button(phone, '离职处理')).toHaveCount(0);
  await addDepartment(phone, '私设部门');
  await answer(phone, refusal);
});

test('on a tablet, whose screen a page doesn’t fill, a list goes on with the next', async ({
  phoneOf,
  service,
}) => {
  const tablet = await phoneOf('张伟');
  await tablet.setViewportSize({ width: 1024, height: 1366 });
  const words = sensitiveWordsOf(service.context);
  for (let n = 1; n <= 21; n += 1) {
    words.put({ id: service.context.nextId(), tenantId: 1001, word: `第${n}个`, action: 'LOG' });
  }
  await reachNavigator(tablet);
  await openScreen(tablet, 'EnterpriseSensitiveWords', { organizationId: '1001' });
  await expect(tablet.getByText('第1个')).toBeVisible();
});

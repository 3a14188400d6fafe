import type { Page } from '@playwright/test';
import { pressLast } from './support/controls';
import { expect, test } from './support/fixtures';
import { goHome, reachNavigator } from './support/navigator';

async function openTile(phone: Page, title: string): Promise<void> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await phone.getByRole('tab', { name: '企业' }).click();
  await pressLast(phone, title);
}

async function openContactsRow(phone: Page, title: string): Promise<void> {
  await phone.getByRole('tab', { name: '通讯录' }).click();
  await pressLast(phone, title);
}

/** The conversation changes its place when the card comes. */
const openCardFromZhang = (phone: Page, preview: string) =>
  phone.getByRole('button', { name: '张伟会话' }).filter({ hasText: preview }).click();

async function invite(phone: Page, friend: string, outcome: string): Promise<void> {
  await phone.getByRole('checkbox', { name: friend }).click();
  await pressLast(phone, '确认邀请');
  await expect(phone.getByRole('alertdialog')).toContainText(outcome);
  await pressLast(phone, '确定');
}

test('a company is founded from the personal space; an invited friend joins it and asks for leave', async ({
  phoneOf,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openTile(zhang, '创建企业');
  await pressLast(zhang, '切换到个人');
  await pressLast(zhang, '创建企业');
  await pressLast(zhang, '开通企业');
  await zhang.getByRole('textbox', { name: '企业名称' }).fill('星河科技');
  await pressLast(zhang, '开通企业');
  await pressLast(zhang, '返回企业列表');
  await expect(zhang.getByText('当前企业', { exact: true })).toBeVisible();
  await pressLast(zhang, '返回');
  await openContactsRow(zhang, '邀请加入企业');
  await invite(zhang, '李娜', '已向 1 位好友发送邀请');

  const page = li.frameLocator('iframe');
  await reachNavigator(li);
  await openCardFromZhang(li, '邀请你加入 星河科技');
  await li.getByRole('link', { name: '查看详情' }).last().click();
  await page.getByRole('button', { name: '接受邀请' }).click();
  await page.getByRole('button', { name: '切换企业' }).click();
  await pressLast(li, '切换到 星河科技');
  await expect(page.getByText('你已加入该企业')).toBeVisible();

  await goHome(li);
  await openTile(li, '业务功能');
  await expect(page.getByRole('heading', { name: '星河科技' })).toBeVisible();
  await page.getByLabel('事由').fill('周五搬家');
  await page.getByRole('button', { name: '提交申请' }).click();
  await expect(page.getByText('审批中')).toBeVisible();

  await openTile(zhang, '审批');
  const approvals = zhang.frameLocator('iframe');
  await expect(approvals.getByText('周五搬家')).toBeVisible();
  await approvals.getByRole('link', { name: '发起新的申请' }).click();
  await approvals.getByLabel('事由').fill('买显示器');
  await approvals.getByRole('button', { name: '提交申请' }).click();
  await expect(approvals.getByText('买显示器').first()).toBeVisible();
  // One press is enough.
  await pressLast(zhang, '返回');
  await expect(zhang.getByRole('tab', { name: '应用' })).toBeVisible();
});

test('a customer is won by a card, listed without a network, and only in their company', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  const customer = (name: string) => zhang.getByRole('button', { name, exact: true });
  await openContactsRow(zhang, '我的客户');
  await pressLast(zhang, '添加客户');
  await pressLast(zhang, '发送客户邀请');
  await invite(zhang, '李娜', '已向 1 位好友发送客户邀请');
  await expect(customer('孙悦')).toBeVisible();

  await openCardFromZhang(li, '[客户邀请]');
  await pressLast(li, '同意');
  await expect(li.getByRole('alertdialog')).toContainText('你已成为对方的客户');
  // The list was open all the time.
  await expect(customer('李娜')).toContainText('澄语科技');

  service.faults.onRequest(({ path }) =>
    path.endsWith('getCustomerPage') ? { status: 503, body: {} } : undefined,
  );
  await zhang.reload();
  await openContactsRow(zhang, '我的客户');
  await expect(customer('孙悦')).toBeVisible();
  service.faults.clear();

  await pressLast(zhang, '返回');
  await openTile(zhang, '创建企业');
  await pressLast(zhang, '切换到 云帆设计');
  await openContactsRow(zhang, '我的客户');
  await expect(customer('郑楠')).toBeVisible();
  await expect(customer('孙悦')).toHaveCount(0);
});

test('an arrangement made by dragging survives a reload', async ({ phoneOf }) => {
  const phone = await phoneOf('张伟');
  const handles = phone.getByLabel('拖拽排序');
  const openGroup = async () => {
    await openTile(phone, '部门管理');
    await pressLast(phone, '工作台显示');
    await pressLast(phone, '应用分组排序');
    await pressLast(phone, '编辑分组协同办公');
  };
  await openGroup();
  await pressLast(phone, '移除日程');
  await pressLast(phone, '添加更多');
  await phone.getByRole('checkbox', { name: '公司公告' }).click();
  await pressLast(phone, '确定');
  // Only then has the sheet faded out.
  await expect(phone.getByRole('button', { name: '添加更多' })).toBeFocused();
  await handles.last().dragTo(handles.first(), { steps: 10 });
  await expect(handles.first()).toHaveAccessibleName('拖拽排序公司公告');
  await Promise.all([phone.waitForResponse('**/workbench/config'), pressLast(phone, '完成')]);

  await phone.reload();
  await openGroup();
  for (const [place, name] of ['公司公告', '云文档', '任务'].entries()) {
    await expect(handles.nth(place)).toHaveAccessibleName(`拖拽排序${name}`);
  }
});

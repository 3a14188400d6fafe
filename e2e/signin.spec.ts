import type { Page } from '@playwright/test';
import type { Service } from '../server/service';
import { expect, signIn, test } from './support/fixtures';

async function readCaptcha(phone: Page, service: Service): Promise<void> {
  const picture = phone.getByRole('button', { name: '刷新图形验证码' }).locator('img');
  await picture.waitFor({ state: 'attached' });
  await phone
    .getByRole('textbox', { name: '图形验证码', exact: true })
    .fill(service.captchaAnswer() ?? '');
}

test('a new number registers with an SMS code, and is still signed in while the service is away', async ({
  phone,
  service,
}) => {
  await phone.getByRole('textbox', { name: '手机号', exact: true }).fill('+86 139-1234-5678');
  await phone.getByRole('button', { name: '获取验证码' }).click();
  await expect(phone.getByText('请阅读并同意《用户协议》及《隐私政策》')).toBeVisible();
  await phone.route('**/getArticle*', request => request.abort(), { times: 1 });
  await phone.getByRole('link', { name: '《用户协议》' }).press('Enter');
  await phone.getByRole('button', { name: '加载失败，点击重试' }).click();
  await expect(phone.getByRole('dialog').getByText('一、账号')).toBeVisible();
  await phone.keyboard.press('Escape');
  await expect(phone.getByRole('dialog')).toBeHidden();
  await phone.getByRole('checkbox').click();
  await phone.getByRole('button', { name: '获取验证码' }).click();

  await readCaptcha(phone, service);
  await phone.getByRole('button', { name: '获取验证码' }).click();
  await phone.getByRole('button', { name: '确定' }).click();
  await phone.getByRole('textbox', { name: '验证码', exact: true }).focus();
  // As it is pasted out of some messages.
  await phone.keyboard.insertText([...(service.lastSmsCode('13912345678') ?? '')].join(' '));
  await phone.getByRole('button', { name: '注册' }).click();
  await expect(phone.getByText('注册成功')).toBeVisible();
  await phone.getByRole('button', { name: '确定' }).click();
  await phone.getByRole('tab', { name: '我的' }).click();
  await expect(phone.getByText('用户5678')).toBeVisible();

  await phone.context().setOffline(true);
  await phone.reload();
  await phone.getByRole('tab', { name: '我的' }).click();
  await expect(phone.getByText('用户5678')).toBeVisible();
});

test('a forgotten password is set anew', async ({ phone, service }) => {
  await phone.getByRole('tab', { name: '密码登录' }).click();
  await phone.getByText('设置密码').click();
  // The screen before has a field for the number too: this one comes first.
  await phone.getByRole('textbox', { name: '新密码', exact: true }).fill('new-secret-1');
  await phone.getByRole('textbox', { name: '手机号', exact: true }).fill('13800000002');
  await readCaptcha(phone, service);
  await phone.keyboard.press('Enter');
  await phone.getByRole('button', { name: '确定' }).click();
  await expect(phone.getByRole('textbox', { name: '短信验证码', exact: true })).toBeFocused();
  await phone.keyboard.type(service.lastSmsCode('13800000002') ?? '');
  await phone.keyboard.press('Enter');
  await expect(phone.getByText('密码修改成功，请重新登录！')).toBeVisible();
  await phone.getByRole('button', { name: '确定' }).click();

  await signIn(phone, '李娜', 'new-secret-1');
  await expect(phone.getByRole('button', { name: '张伟会话' })).toBeVisible();
});

test('who signs in next finds nothing of the person before', async ({ phone }) => {
  await signIn(phone, '张伟');
  await phone.getByRole('tab', { name: '我的' }).click();
  await phone.getByText('设置', { exact: true }).click();
  await phone.getByText('外观').click();
  await phone.getByRole('button', { name: '深色' }).click();
  await phone.getByRole('button', { name: '退出登录' }).click();
  await phone.getByRole('alertdialog').getByRole('button', { name: '退出登录' }).click();

  await signIn(phone, '王芳');
  await expect(phone.getByRole('button', { name: '张伟会话' })).toBeVisible();
  await expect(phone.getByRole('button', { name: '王芳会话' })).toBeHidden();
  await phone.getByRole('tab', { name: '我的' }).click();
  await expect(phone.getByText('wangfang')).toBeVisible();
  // The look belongs to the phone, not to the person.
  await expect(phone.locator('body')).toHaveCSS('background-color', 'rgb(16, 18, 20)');
});

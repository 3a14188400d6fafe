import { getAuthErrorMessage } from '../auth/authErrorMessage';
import { isValidMainlandMobile } from '../auth/useSmsCode';
import { logWarn } from '../core/log';
import { showAlert } from '../platform/screen/alert';

/** The press on "获取验证码", the same on every sign-in screen. */
export async function requestSmsCode(
  phone: string,
  sendCode: (phone: string) => Promise<void>,
): Promise<void> {
  if (!isValidMainlandMobile(phone)) return showAlert('提示', '手机号错误');
  try {
    await sendCode(phone);
    showAlert('提示', '验证码发送成功');
  } catch (error) {
    logWarn('Send sms code error:', error);
    showAlert('提示', getAuthErrorMessage(error, '验证码发送失败'));
  }
}

/** Says what is wrong with the number or the code, and whether both can be sent. */
export function checkPhoneAndCode(phone: string, code: string): boolean {
  if (!isValidMainlandMobile(phone)) showAlert('提示', '手机号错误');
  else if (!/^[0-9]{4}$/.test(code)) showAlert('提示', '短信验证码错误');
  else return true;
  return false;
}

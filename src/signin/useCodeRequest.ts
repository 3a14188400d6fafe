import { type ComponentRef, useRef } from 'react';
import type { TextInput } from 'react-native';
import { getAuthErrorMessage } from '../auth/authErrorMessage';
import { isValidMainlandMobile, useSmsCode } from '../auth/useSmsCode';
import { logWarn } from '../core/log';
import { showAlert } from '../platform/dialogs/alert';

export type CodeRequest = ReturnType<typeof useCodeRequest>;

/** "获取验证码", the same on every sign-in screen. The focus goes to what is to be typed next. */
export function useCodeRequest(
  phone: string,
  options: Parameters<typeof useSmsCode>[0],
  logTag = 'Send sms code error:',
) {
  const sms = useSmsCode(options);
  const captchaField = useRef<ComponentRef<typeof TextInput>>(null);
  const codeField = useRef<ComponentRef<typeof TextInput>>(null);
  const canRequest = !sms.countdownActive && !sms.sending;

  async function request(): Promise<void> {
    if (!canRequest) return;
    if (!isValidMainlandMobile(phone)) return showAlert('提示', '手机号错误');
    try {
      await sms.sendCode(phone);
      codeField.current?.focus();
      showAlert('提示', '验证码发送成功');
    } catch (error) {
      logWarn(logTag, error);
      captchaField.current?.focus();
      showAlert('提示', getAuthErrorMessage(error, '验证码发送失败'));
    }
  }

  return { ...sms, captchaField, codeField, canRequest, request };
}

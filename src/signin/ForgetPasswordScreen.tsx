import { StackActions, useNavigation } from '@react-navigation/native';
import { authApi } from '../auth/authApi';
import { getAuthErrorMessage } from '../auth/authErrorMessage';
import { useSmsCode } from '../auth/useSmsCode';
import { logWarn } from '../core/log';
import { showAlert } from '../platform/screen/alert';
import { Button } from '../ui/controls/Button';
import { useIsOpen } from '../ui/screens/useAction';
import { FormInput } from './FormInput';
import { FormScreen } from './FormScreen';
import { CaptchaField, PhoneField, SmsCodeField } from './SmsCodeFields';
import { checkPhoneAndCode } from './smsCodeRequest';
import { useAccountForm } from './useAccountForm';
import { useSubmission } from './useSubmission';

export function ForgetPasswordScreen() {
  const navigation = useNavigation();
  const isOpen = useIsOpen();
  const sms = useSmsCode({ scene: 'FORGET_PASSWORD', cooldownSeconds: 30 });
  const { phone, password, code, set, clear } = useAccountForm();

  const { isSubmitting, submit } = useSubmission(async () => {
    if (!checkPhoneAndCode(phone, code)) return;
    try {
      await authApi.updatePasswordByPhone({
        username: phone,
        phone,
        code,
        newPassword: password,
      });
      clear();
      showAlert('温馨提示', '密码修改成功，请重新登录！', [
        {
          text: '确定',
          onPress: () => isOpen() && navigation.dispatch(StackActions.popTo('Login')),
        },
      ]);
    } catch (error) {
      logWarn('Update password error:', error);
      showAlert('提示', getAuthErrorMessage(error, '密码修改失败'));
    }
  });

  return (
    <FormScreen title="重置密码" description="通过手机验证设置新密码">
      <PhoneField phone={phone} onChange={set('phone')} />
      <CaptchaField sms={sms} label="图形验证码" />
      <FormInput
        label="新密码"
        placeholder="设置新的登录密码"
        value={password}
        onChangeText={set('password')}
        autoComplete="new-password"
        password
      />
      <SmsCodeField sms={sms} phone={phone} code={code} onChangeCode={set('code')} />
      <Button title="提交" size="large" loading={isSubmitting} onPress={submit} />
    </FormScreen>
  );
}

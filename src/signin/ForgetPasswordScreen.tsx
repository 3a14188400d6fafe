import { StackActions, useNavigation } from '@react-navigation/native';
import { authApi } from '../auth/authApi';
import { showAlert } from '../platform/dialogs/alert';
import { Button } from '../ui/controls/Button';
import { FormInput } from './FormInput';
import { FormScreen } from './FormScreen';
import { CaptchaField, PhoneField, SmsCodeField } from './SmsCodeFields';
import { useAccountForm } from './useAccountForm';
import { useCodeRequest } from './useCodeRequest';
import { useSubmission } from './useSubmission';

export function ForgetPasswordScreen() {
  const navigation = useNavigation();
  const { phone, password, code, set, clear } = useAccountForm();
  const sms = useCodeRequest(phone, { scene: 'FORGET_PASSWORD', cooldownSeconds: 30 });
  const backToLogin = () => navigation.dispatch(StackActions.popTo('Login'));

  const { isSubmitting, submit } = useSubmission({
    phone,
    code,
    async send() {
      await authApi.updatePasswordByPhone({ username: phone, phone, code, newPassword: password });
      clear();
      showAlert('温馨提示', '密码修改成功，请重新登录！', [{ text: '确定', onPress: backToLogin }]);
    },
    failure: '密码修改失败',
    logTag: 'Update password error:',
  });

  return (
    <FormScreen title="重置密码" description="通过手机验证设置新密码">
      <PhoneField phone={phone} onChange={set('phone')} onSubmit={submit} autoFocus hasPassword />
      <CaptchaField sms={sms} label="图形验证码" />
      <FormInput
        label="新密码"
        placeholder="设置新的登录密码"
        value={password}
        onChangeText={set('password')}
        onEnter={submit}
        autoComplete="new-password"
        password
      />
      <SmsCodeField sms={sms} code={code} onChangeCode={set('code')} onSubmit={submit} />
      <Button title="提交" size="large" loading={isSubmitting} onPress={submit} />
    </FormScreen>
  );
}

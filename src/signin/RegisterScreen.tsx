import { StackActions, useNavigation } from '@react-navigation/native';
import { authApi } from '../auth/authApi';
import { getAuthErrorMessage } from '../auth/authErrorMessage';
import { completeAuthentication } from '../auth/completeAuthentication';
import { useSmsCode } from '../auth/useSmsCode';
import { getCurrentConfig } from '../core/config';
import { getPushRegisterId } from '../core/device/push';
import { logWarn } from '../core/log';
import { showAlert } from '../platform/screen/alert';
import { Button } from '../ui/controls/Button';
import { LinkText } from '../ui/text/LinkText';
import { FormInput } from './FormInput';
import { FormScreen } from './FormScreen';
import { CaptchaField, PhoneField, SmsCodeField } from './SmsCodeFields';
import { checkPhoneAndCode } from './smsCodeRequest';
import { useAccountForm } from './useAccountForm';
import { useSubmission } from './useSubmission';

export function RegisterScreen() {
  const navigation = useNavigation();
  const sms = useSmsCode({ scene: 'REGISTER', cooldownSeconds: 120 });
  const { phone, password, code, set, clear } = useAccountForm();

  const { isSubmitting, submit } = useSubmission(async () => {
    if (!checkPhoneAndCode(phone, code)) return;
    try {
      const reply = await authApi.appRegister({
        phone,
        smsCode: code,
        password,
        channelId: getCurrentConfig().channelId,
        registerId: await getPushRegisterId(),
      });
      clear();
      sms.setCaptchaCode('');
      await completeAuthentication(reply);
      showAlert('提示', '注册成功！欢迎加入');
    } catch (error) {
      logWarn('Register error:', error);
      showAlert('提示', getAuthErrorMessage(error, '注册失败，请重试'));
    }
  });

  return (
    <FormScreen title="创建账户" description="使用手机号注册 澄语">
      <PhoneField phone={phone} onChange={set('phone')} />
      <FormInput
        label="密码"
        placeholder="设置登录密码（至少6位）"
        value={password}
        onChangeText={set('password')}
        autoComplete="new-password"
        password
      />
      <CaptchaField sms={sms} label="图形验证码" />
      <SmsCodeField sms={sms} phone={phone} code={code} onChangeCode={set('code')} />
      <Button title="提交" size="large" loading={isSubmitting} onPress={submit} />
      <LinkText
        style={{ textAlign: 'center' }}
        onPress={() => navigation.dispatch(StackActions.popTo('Login'))}
      >
        已有账号？去登录
      </LinkText>
    </FormScreen>
  );
}

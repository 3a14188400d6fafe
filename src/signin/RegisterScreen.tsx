import { StackActions, useNavigation } from '@react-navigation/native';
import { authApi } from '../auth/authApi';
import { completeAuthentication } from '../auth/completeAuthentication';
import { getCurrentConfig } from '../core/config';
import { getPushRegisterId } from '../core/device/push';
import { showAlert } from '../platform/dialogs/alert';
import { Button } from '../ui/controls/Button';
import { LinkText } from '../ui/text/LinkText';
import { FormInput } from './FormInput';
import { FormScreen } from './FormScreen';
import { CaptchaField, PhoneField, SmsCodeField } from './SmsCodeFields';
import { useAccountForm } from './useAccountForm';
import { useCodeRequest } from './useCodeRequest';
import { useSubmission } from './useSubmission';

export function RegisterScreen() {
  const navigation = useNavigation();
  const { phone, password, code, set, clear } = useAccountForm();
  const sms = useCodeRequest(phone, { scene: 'REGISTER', cooldownSeconds: 120 });

  const { isSubmitting, submit } = useSubmission({
    phone,
    code,
    async send() {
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
    },
    failure: '注册失败，请重试',
    logTag: 'Register error:',
  });

  return (
    <FormScreen title="创建账户" description="使用手机号注册 澄语">
      <PhoneField phone={phone} onChange={set('phone')} onSubmit={submit} autoFocus hasPassword />
      <FormInput
        label="密码"
        placeholder="设置登录密码（至少6位）"
        value={password}
        onChangeText={set('password')}
        onEnter={submit}
        autoComplete="new-password"
        password
      />
      <CaptchaField sms={sms} label="图形验证码" />
      <SmsCodeField sms={sms} code={code} onChangeCode={set('code')} onSubmit={submit} />
      <Button title="提交" size="large" loading={isSubmitting} onPress={submit} />
      <LinkText
        isAlone
        style={{ textAlign: 'center' }}
        onPress={() => navigation.dispatch(StackActions.popTo('Login'))}
      >
        已有账号？去登录
      </LinkText>
    </FormScreen>
  );
}

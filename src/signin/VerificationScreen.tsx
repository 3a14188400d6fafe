import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { authApi } from '../auth/authApi';
import { completeAuthentication } from '../auth/completeAuthentication';
import { getDeviceInfo } from '../auth/http/deviceInfo';
import { useAuth } from '../auth/useAuth';
import { getCurrentConfig } from '../core/config';
import { getPushRegisterId } from '../core/device/push';
import type { ScreenProps } from '../core/navigation/routes';
import { showAlert } from '../platform/dialogs/alert';
import { Button } from '../ui/controls/Button';
import { AppText } from '../ui/text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../ui/theme/theme';
import { FormInput } from './FormInput';
import { FormScreen } from './FormScreen';
import { CaptchaField } from './SmsCodeFields';
import { useCodeRequest } from './useCodeRequest';
import { useSubmission } from './useSubmission';

/** These numbers have an account; any other is registered with its code. */
const KNOWN = ['REGISTER', 'REGISTER_APP'];

export function VerificationScreen({ phone, status = '' }: ScreenProps<'Verification'>) {
  const isKnown = KNOWN.includes(status);
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const sms = useCodeRequest(
    phone,
    { scene: 'DEFAULT', cooldownSeconds: 30 },
    'Send verification code error:',
  );
  const { loginBySms } = useAuth();
  const [code, setCode] = useState('');

  const { isSubmitting, submit } = useSubmission({
    phone,
    code,
    async send() {
      if (isKnown) await loginBySms(phone, code);
      else await completeAuthentication(await register(phone, code));
      showAlert('提示', isKnown ? '登录成功' : '注册成功');
    },
    failure: isKnown ? '登录失败，请检查验证码' : '注册失败，请重试',
    logTag: isKnown ? 'Login error:' : 'Register error:',
  });

  return (
    <FormScreen title="输入验证码" description={`验证码将发送至 +86 ${phone}`}>
      <CaptchaField sms={sms} autoFocus />
      <Pressable
        accessibilityRole="button"
        disabled={!sms.canRequest}
        onPress={sms.request}
        style={styles.request}
      >
        <AppText
          variant="callout"
          style={{ color: sms.countdownActive ? colors.text.tertiary : colors.action.accent }}
        >
          {sms.countdownActive ? `${sms.countdown}秒后重新获取验证码` : '获取验证码'}
        </AppText>
      </Pressable>
      <FormInput
        ref={sms.codeField}
        accessibilityLabel="验证码"
        placeholder="输入验证码"
        value={code}
        onChangeText={setCode}
        onSubmitEditing={submit}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        maxLength={4}
        inputStyle={code ? styles.code : styles.emptyCode}
      />
      <Button
        title={isKnown ? '登录' : '注册'}
        size="large"
        loading={isSubmitting}
        onPress={submit}
      />
    </FormScreen>
  );
}

async function register(phone: string, smsCode: string) {
  const registerId = await getPushRegisterId();
  return authApi.register({
    phone,
    smsCode,
    nickname: `用户${phone.slice(-4)}`,
    registerId,
    channelId: getCurrentConfig().channelId,
    ...(await getDeviceInfo()),
  });
}

const createStyles = ({ typography }: AppTheme) =>
  StyleSheet.create({
    request: { minHeight: 44, alignSelf: 'flex-start', justifyContent: 'center' },
    code: { ...typography.title1, textAlign: 'center', letterSpacing: 12 },
    emptyCode: { textAlign: 'center' },
  });

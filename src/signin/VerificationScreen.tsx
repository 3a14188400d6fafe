import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { authApi } from '../auth/authApi';
import { getAuthErrorMessage } from '../auth/authErrorMessage';
import { completeAuthentication } from '../auth/completeAuthentication';
import { getDeviceInfo } from '../auth/http/deviceInfo';
import { useAuth } from '../auth/useAuth';
import { useSmsCode } from '../auth/useSmsCode';
import { getCurrentConfig } from '../core/config';
import { getPushRegisterId } from '../core/device/push';
import { logWarn } from '../core/log';
import type { ScreenProps } from '../core/navigation/routes';
import { showAlert } from '../platform/screen/alert';
import { Button } from '../ui/controls/Button';
import { AppText } from '../ui/text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../ui/theme/theme';
import { FormInput } from './FormInput';
import { FormScreen } from './FormScreen';
import { CaptchaField } from './SmsCodeFields';
import { checkPhoneAndCode, requestSmsCode } from './smsCodeRequest';
import { useSubmission } from './useSubmission';

/** These numbers have an account; any other is registered with its code. */
const KNOWN = ['REGISTER', 'REGISTER_APP'];

export function VerificationScreen({ phone, status = '' }: ScreenProps<'Verification'>) {
  const isKnown = KNOWN.includes(status);
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const sms = useSmsCode({ scene: 'DEFAULT', cooldownSeconds: 30 });
  const { loginBySms } = useAuth();
  const [code, setCode] = useState('');

  const { isSubmitting, submit } = useSubmission(async () => {
    if (!checkPhoneAndCode(phone, code)) return;
    try {
      if (isKnown) await loginBySms(phone, code);
      else await completeAuthentication(await register(phone, code));
      showAlert('提示', isKnown ? '登录成功' : '注册成功');
    } catch (error) {
      logWarn(isKnown ? 'Login error:' : 'Register error:', error);
      const fallback = isKnown ? '登录失败，请检查验证码' : '注册失败，请重试';
      showAlert('提示', getAuthErrorMessage(error, fallback));
    }
  });

  return (
    <FormScreen title="输入验证码" description={`验证码将发送至 +86 ${phone}`}>
      <CaptchaField sms={sms} />
      <Pressable
        accessibilityRole="button"
        disabled={sms.countdownActive || sms.sending}
        onPress={() => requestSmsCode(phone, sms.sendCode)}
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
        accessibilityLabel="验证码"
        placeholder="输入验证码"
        value={code}
        onChangeText={text => setCode(text.replace(/\s/g, ''))}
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

import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAuth } from '../auth/useAuth';
import { isValidMainlandMobile } from '../auth/useSmsCode';
import { grantPrivacyConsent } from '../core/device/privacyConsent';
import { logDebug, logWarn } from '../core/log';
import { ForgetCredentials } from '../media/browser/ForgetCredentials';
import { Button } from '../ui/controls/Button';
import { Checkbox } from '../ui/controls/Checkbox';
import { SegmentedControl } from '../ui/controls/SegmentedControl';
import { FormColumn } from '../ui/screens/FormColumn';
import { Screen } from '../ui/screens/Screen';
import { AppText } from '../ui/text/AppText';
import { LinkText } from '../ui/text/LinkText';
import { type AppTheme, useThemedStyles } from '../ui/theme/theme';
import { type AgreementKind, AgreementSheet } from './AgreementSheet';
import { FormInput } from './FormInput';
import { PhoneField } from './SmsCodeFields';

type Mode = 'sms' | 'password';

export function LoginScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const { loading, error, clearError, checkPhoneStatus, login } = useAuth();
  const [mode, setMode] = useState<Mode>('sms');
  const [phone, setPhone] = useState('');
  const [password, setPassword] = useState('');
  const [agreed, setAgreed] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const [agreement, setAgreement] = useState<AgreementKind | null>(null);

  const agree = (isAgreed: boolean) => {
    setAgreed(isAgreed);
    if (!isAgreed) return;
    grantPrivacyConsent().catch(reason => logWarn('记录隐私政策同意状态失败:', reason));
  };

  const submit = async () => {
    if (loading) return; // the keyboard's key is never disabled
    clearError();
    const mistake = findMistake({ agreed, phone, password, mode });
    setMessage(mistake);
    if (mistake) return;
    try {
      if (mode === 'password') return await login({ phone, password });
      const status = String(await checkPhoneStatus(phone));
      navigation.navigate('Verification', { status, phone });
    } catch (reason) {
      // The error line shows it.
      logDebug('登录失败:', reason);
    }
  };

  const shownError = message ?? error;
  return (
    <Screen>
      <ForgetCredentials />
      <FormColumn style={styles.content}>
        <AppText variant="display" accessibilityRole="header">
          欢迎使用澄语
        </AppText>
        <AppText tone="secondary" style={styles.subtitle}>
          自由沟通，连接生活与工作
        </AppText>
        <SegmentedControl
          value={mode}
          onChange={setMode}
          options={[
            { label: '验证码登录', value: 'sms' },
            { label: '密码登录', value: 'password' },
          ]}
        />
        <PhoneField
          phone={phone}
          onChange={setPhone}
          onSubmit={submit}
          hasPassword={mode === 'password'}
        />
        {mode === 'sms' ? (
          <AppText variant="footnote" tone="tertiary">
            未注册手机号将自动创建账户
          </AppText>
        ) : (
          <>
            <FormInput
              label="密码"
              placeholder="请输入密码"
              value={password}
              onChangeText={setPassword}
              onSubmitEditing={submit}
              autoComplete="current-password"
              password
            />
            <LinkText
              isAlone
              style={styles.reset}
              onPress={() => navigation.navigate('ForgetPassword')}
            >
              设置密码
            </LinkText>
          </>
        )}
        {shownError && (
          <AppText variant="footnote" tone="danger" aria-live="polite">
            {shownError}
          </AppText>
        )}
        <View style={styles.agreement}>
          <Checkbox
            label="我已阅读并同意"
            labelVariant="subhead"
            checked={agreed}
            onChange={agree}
          />
          <AppText variant="subhead" tone="secondary">
            <LinkText onPress={() => setAgreement('service')}>《用户协议》</LinkText>和
            <LinkText onPress={() => setAgreement('privacy')}>《隐私政策》</LinkText>
          </AppText>
        </View>
        <Button
          title={mode === 'sms' ? '获取验证码' : '登录'}
          size="large"
          loading={loading}
          onPress={submit}
        />
      </FormColumn>
      <AgreementSheet kind={agreement} onClose={() => setAgreement(null)} />
    </Screen>
  );
}

/** What keeps this form from being sent: only the first thing is said. */
function findMistake(form: { agreed: boolean; phone: string; password: string; mode: Mode }) {
  if (!form.agreed) return '请阅读并同意《用户协议》及《隐私政策》';
  if (!isValidMainlandMobile(form.phone)) return '请输入正确的 11 位手机号';
  if (form.mode === 'password' && !form.password) return '请输入密码';
  return null;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { flexGrow: 1, justifyContent: 'center', padding: spacing.space6 },
    subtitle: { marginTop: -spacing.space3, marginBottom: spacing.space4 },
    reset: { alignSelf: 'flex-end' },
    agreement: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  });

import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { getAuthErrorMessage } from '../../auth/authErrorMessage';
import type { useSmsCode } from '../../auth/useSmsCode';
import { showAlert } from '../../platform/dialogs/alert';
import { Answers, type AppTheme, Button, CaptchaImage, Input, useThemedStyles } from '../../ui';

export type SmsCode = ReturnType<typeof useSmsCode>;

interface FormProps {
  isBusy: boolean;
  onClose(): void;
  onSubmit(): void;
  children: ReactNode;
}

/** The content of a dialog that is confirmed by a code. Its fields scroll when the keyboard is up. */
export function SmsForm({ isBusy, onClose, onSubmit, children }: FormProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <>
      <ScrollView keyboardShouldPersistTaps="handled">{children}</ScrollView>
      <Answers loading={isBusy} style={styles.answers} onConfirm={onSubmit} onCancel={onClose} />
    </>
  );
}

interface FieldsProps {
  sms: SmsCode;
  /** Where the code goes, and what is said while that is empty. */
  phone: string;
  withoutPhone: string;
  placeholder: string;
  code: string;
  onChangeCode(code: string): void;
  onSubmit(): void;
}

/** A new picture to read, and the code that its answer earns. */
export function SmsFields({ sms, phone, withoutPhone, placeholder, ...field }: FieldsProps) {
  const styles = useThemedStyles(createStyles);
  const begin = useEffectEvent(() => {
    sms.setCaptchaCode('');
    void sms.refreshCaptcha();
  });
  useEffect(() => begin(), []);

  async function send(): Promise<void> {
    if (sms.sending) return;
    if (!phone) return showAlert('提示', withoutPhone);
    try {
      await sms.sendCode(phone);
      showAlert('提示', '验证码已发送');
    } catch (error) {
      showAlert('错误', getAuthErrorMessage(error, '发送失败'));
    }
  }

  return (
    <>
      <View style={styles.row}>
        <Input
          accessibilityLabel="图形验证码"
          placeholder="图形验证码"
          value={sms.captchaCode}
          onChangeText={sms.setCaptchaCode}
          onSubmitEditing={send}
          keyboardType="number-pad"
          maxLength={6}
          containerStyle={styles.wide}
        />
        <CaptchaImage
          uri={sms.captchaImage}
          hasFailed={sms.hasCaptchaFailed}
          onRefresh={sms.refreshCaptcha}
        />
      </View>
      <View style={styles.row}>
        <Input
          accessibilityLabel={placeholder}
          placeholder={placeholder}
          value={field.code}
          onChangeText={field.onChangeCode}
          onEnter={field.onSubmit}
          keyboardType="number-pad"
          autoComplete="one-time-code"
          maxLength={6}
          containerStyle={styles.wide}
        />
        <Button
          title={sms.countdownActive ? `${sms.countdown}s` : '发送验证码'}
          type="secondary"
          size="small"
          disabled={sms.countdownActive}
          onPress={send}
          containerStyle={styles.send}
        />
      </View>
    </>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.space3 },
    // The last field keeps its own distance.
    answers: { paddingTop: 0 },
    wide: { flex: 1, minWidth: 0 },
    send: { minWidth: 100, height: 48 },
  });

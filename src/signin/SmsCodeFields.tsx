import { StyleSheet, View } from 'react-native';
import type { useSmsCode } from '../auth/useSmsCode';
import { Button } from '../ui/controls/Button';
import { CaptchaImage } from '../ui/controls/CaptchaImage';
import { type AppTheme, useThemedStyles } from '../ui/theme/theme';
import { FormInput } from './FormInput';
import { requestSmsCode } from './smsCodeRequest';

type SmsCode = ReturnType<typeof useSmsCode>;

export function PhoneField(props: {
  phone: string;
  onChange(phone: string): void;
  onSubmit?(): void;
}) {
  return (
    <FormInput
      label="手机号"
      placeholder="请输入手机号"
      value={props.phone}
      // No length limit of the field's own: it would cut a pasted number with blanks.
      onChangeText={text => props.onChange(text.replace(/\s/g, '').slice(0, 11))}
      onSubmitEditing={props.onSubmit}
      keyboardType="phone-pad"
      autoComplete="tel"
    />
  );
}

export function CaptchaField({ sms, label }: { sms: SmsCode; label?: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <FormInput
        label={label}
        accessibilityLabel="图形验证码"
        placeholder="图形验证码"
        value={sms.captchaCode}
        onChangeText={sms.setCaptchaCode}
        keyboardType="number-pad"
        maxLength={6}
        containerStyle={styles.field}
      />
      <CaptchaImage uri={sms.captchaImage} onRefresh={sms.refreshCaptcha} />
    </View>
  );
}

/** The code from the message, with the button that asks for it. */
export function SmsCodeField({
  sms,
  phone,
  code,
  onChangeCode,
}: {
  sms: SmsCode;
  phone: string;
  code: string;
  onChangeCode(code: string): void;
}) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <FormInput
        label="短信验证码"
        placeholder="短信验证码"
        value={code}
        onChangeText={onChangeCode}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        maxLength={6}
        containerStyle={styles.field}
      />
      <Button
        title={sms.countdownActive ? `${sms.countdown}s` : '获取验证码'}
        type="secondary"
        size="small"
        disabled={sms.countdownActive || sms.sending}
        onPress={() => requestSmsCode(phone, sms.sendCode)}
        containerStyle={styles.button}
      />
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.space3 },
    field: { flex: 1 },
    button: { minWidth: 100, height: 48 },
  });

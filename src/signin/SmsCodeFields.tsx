import { StyleSheet, View } from 'react-native';
import { asTypedPhone } from '../core/typedText';
import { Button } from '../ui/controls/Button';
import { CaptchaImage } from '../ui/controls/CaptchaImage';
import { type AppTheme, useThemedStyles } from '../ui/theme/theme';
import { FormInput } from './FormInput';
import type { CodeRequest } from './useCodeRequest';

export function PhoneField(props: {
  phone: string;
  onChange(phone: string): void;
  onSubmit(): void;
  autoFocus?: boolean;
  /** The phone or browser may keep one, under this number. */
  hasPassword?: boolean;
}) {
  return (
    <FormInput
      label="手机号"
      placeholder="请输入手机号"
      value={props.phone}
      onChangeText={text => props.onChange(asTypedPhone(text))}
      onEnter={props.onSubmit}
      keyboardType="phone-pad"
      autoComplete={props.hasPassword ? 'username' : 'tel'}
      autoFocus={props.autoFocus}
    />
  );
}

/** Enter asks for the code that the answer is for. */
export function CaptchaField(props: { sms: CodeRequest; label?: string; autoFocus?: boolean }) {
  const { sms, label, autoFocus } = props;
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <FormInput
        ref={sms.captchaField}
        label={label}
        autoFocus={autoFocus}
        accessibilityLabel="图形验证码"
        placeholder="图形验证码"
        value={sms.captchaCode}
        onChangeText={sms.setCaptchaCode}
        onSubmitEditing={sms.request}
        keyboardType="number-pad"
        maxLength={6}
        containerStyle={styles.field}
      />
      <CaptchaImage
        uri={sms.captchaImage}
        hasFailed={sms.hasCaptchaFailed}
        onRefresh={sms.refreshCaptcha}
      />
    </View>
  );
}

/** The code from the message, with the button that asks for it. */
export function SmsCodeField({
  sms,
  code,
  onChangeCode,
  onSubmit,
}: {
  sms: CodeRequest;
  code: string;
  onChangeCode(code: string): void;
  onSubmit(): void;
}) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <FormInput
        ref={sms.codeField}
        label="短信验证码"
        placeholder="短信验证码"
        value={code}
        onChangeText={onChangeCode}
        onSubmitEditing={onSubmit}
        keyboardType="number-pad"
        autoComplete="one-time-code"
        maxLength={6}
        containerStyle={styles.field}
      />
      <Button
        title={sms.countdownActive ? `${sms.countdown}s` : '获取验证码'}
        type="secondary"
        size="small"
        disabled={!sms.canRequest}
        onPress={sms.request}
        containerStyle={styles.button}
      />
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.space3 },
    field: { flex: 1 },
    button: { minWidth: 100, minHeight: 48 },
  });

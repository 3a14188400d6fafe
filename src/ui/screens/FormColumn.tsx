import type { ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { device } from '../../platform/system/device';
import { useAppTheme } from '../theme/theme';

/** The fields of a form, one below the other: it scrolls and stays clear of the keyboard. */
export function FormColumn(props: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  const { spacing } = useAppTheme();
  return (
    <KeyboardAvoidingView style={{ flex: 1 }} behavior={device.os === 'ios' ? 'padding' : 'height'}>
      <ScrollView
        contentContainerStyle={[{ padding: spacing.space6, gap: spacing.space4 }, props.style]}
        keyboardShouldPersistTaps="handled"
      >
        {props.children}
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { useAppTheme } from '../theme/theme';
import { AboveKeyboard } from './AboveKeyboard';

/** The fields of a form, one below the other: it scrolls and stays clear of the keyboard. */
export function FormColumn(props: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  const { spacing } = useAppTheme();
  return (
    <AboveKeyboard>
      <ScrollView
        contentContainerStyle={[{ padding: spacing.space4, gap: spacing.space4 }, props.style]}
        keyboardShouldPersistTaps="handled"
      >
        {props.children}
      </ScrollView>
    </AboveKeyboard>
  );
}

import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { linkByKeyboard } from '../accessibility';
import { useAppTheme } from '../theme/theme';
import { AppText } from './AppText';

/** A link inside a text, or on a line of its own. */
export function LinkText(props: {
  children: ReactNode;
  onPress(): void;
  style?: StyleProp<TextStyle>;
}) {
  const { colors } = useAppTheme();
  return (
    <AppText
      variant="subhead"
      accessibilityRole="link"
      onPress={props.onPress}
      {...linkByKeyboard(props.onPress)}
      style={[{ color: colors.action.accent }, props.style]}
    >
      {props.children}
    </AppText>
  );
}

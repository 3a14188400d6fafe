import type { StyleProp, TextStyle } from 'react-native';
import { AppText, useAppTheme } from '../ui';

/** A link inside a text, or on a line of its own. */
export function LinkText(props: {
  children: string;
  onPress(): void;
  style?: StyleProp<TextStyle>;
}) {
  const { colors } = useAppTheme();
  return (
    <AppText
      variant="subhead"
      accessibilityRole="link"
      onPress={props.onPress}
      style={[{ color: colors.action.accent }, props.style]}
    >
      {props.children}
    </AppText>
  );
}

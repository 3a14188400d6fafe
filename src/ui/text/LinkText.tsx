import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { linkByKeyboard } from '../keysAndMouse';
import { useAppTheme } from '../theme/theme';
import { AppText } from './AppText';

/** A line is lower than a thumb: it can also be pressed close above and below, and moves nothing there. */
const ALONE = { paddingVertical: 12, marginVertical: -12 } as const;

/** A link inside a text, or on a line of its own. */
export function LinkText(props: {
  children: ReactNode;
  onPress(): void;
  isAlone?: boolean;
  style?: StyleProp<TextStyle>;
}) {
  const { colors } = useAppTheme();
  return (
    <AppText
      variant="subhead"
      accessibilityRole="link"
      onPress={props.onPress}
      {...linkByKeyboard(props.onPress)}
      style={[{ color: colors.action.accent }, props.isAlone && ALONE, props.style]}
    >
      {props.children}
    </AppText>
  );
}

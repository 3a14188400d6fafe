import { StyleSheet, View, type ViewProps } from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';

export function Divider({ style, ...rest }: ViewProps) {
  const styles = useThemedStyles(createStyles);
  return <View style={[styles.line, style]} {...rest} />;
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    line: { height: StyleSheet.hairlineWidth, backgroundColor: colors.border.default },
  });

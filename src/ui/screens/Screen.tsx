import { StyleSheet, View, type ViewProps } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface ScreenProps extends ViewProps {
  /** Takes the background of grouped lists and settings. */
  grouped?: boolean;
  /** Keeps the content clear of the status bar, cut-outs and the system's gesture area. */
  safeArea?: boolean;
}

export function Screen({ grouped = false, safeArea = true, style, ...rest }: ScreenProps) {
  const styles = useThemedStyles(createStyles);
  const Container = safeArea ? SafeAreaView : View;
  return <Container style={[styles.page, grouped && styles.grouped, style]} {...rest} />;
}

export function GroupedScreen(props: ScreenProps) {
  return <Screen grouped {...props} />;
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.background.canvas },
    grouped: { backgroundColor: colors.background.grouped },
  });

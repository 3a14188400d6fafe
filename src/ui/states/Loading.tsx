import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Overlay } from '../overlays/Overlay';
import { AppText } from '../text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';

interface LoadingProps {
  visible: boolean;
  text?: string;
  /** Covers the whole page and takes every touch until `visible` is off. */
  overlay?: boolean;
  size?: 'small' | 'large';
  /** Of the place that the card has in the page when it is no overlay. */
  style?: StyleProp<ViewStyle>;
}

export function Loading({
  visible,
  text = '加载中...',
  overlay = true,
  size = 'large',
  style,
}: LoadingProps) {
  const styles = useThemedStyles(createStyles);
  const card = (
    <View style={styles.card}>
      <Spinner text={text} size={size} />
    </View>
  );
  if (!overlay) return visible && <View style={[styles.place, style]}>{card}</View>;
  // An iPhone can't take a dialog away that is unmounted while it still fades in.
  return (
    <Overlay visible={visible} title={text} style={styles.place}>
      {card}
    </Overlay>
  );
}

interface LoadingSpinnerProps {
  text?: string;
  size?: 'small' | 'large';
  style?: StyleProp<ViewStyle>;
}

export function LoadingSpinner({ text, size = 'small', style }: LoadingSpinnerProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.spinner, style]}>
      <Spinner text={text} size={size} />
    </View>
  );
}

/** With its text, in the place that the caller lays out. */
function Spinner({ text, size }: LoadingSpinnerProps) {
  const { colors } = useAppTheme();
  return (
    <>
      <ActivityIndicator
        accessibilityLabel={text || '加载中'}
        size={size}
        color={colors.action.accent}
      />
      {!!text && (
        <AppText variant="subhead" tone="secondary">
          {text}
        </AppText>
      )}
    </>
  );
}

const createStyles = ({ colors, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    place: { alignItems: 'center', justifyContent: 'center' },
    card: {
      alignItems: 'center',
      gap: spacing.space3,
      minWidth: 120,
      padding: spacing.space5,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
      ...shadows.medium,
    },
    spinner: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.space2,
    },
  });

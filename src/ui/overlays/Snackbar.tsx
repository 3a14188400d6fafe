import { Pressable, StyleSheet, View } from 'react-native';
import { Said } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, palette, useThemedStyles } from '../theme/theme';

interface SnackbarProps {
  message: string;
  /** The button is there when it has both a label and something to do. */
  actionLabel?: string;
  onAction?(): void;
}

/** The caller places it and takes it away. */
export function Snackbar({ message, actionLabel, onAction }: SnackbarProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View aria-live="polite" style={styles.bar}>
      <AppText variant="subhead" tone="inverse" style={styles.message}>
        {message}
      </AppText>
      <Said words={message} />
      {!!actionLabel && onAction && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={actionLabel}
          onPress={onAction}
          style={({ pressed }) => [styles.action, pressed && styles.pressed]}
        >
          <AppText variant="subhead" style={styles.actionLabel}>
            {actionLabel}
          </AppText>
        </Pressable>
      )}
    </View>
  );
}

const createStyles = ({ name, colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      minHeight: 48,
      paddingLeft: spacing.space4,
      paddingRight: spacing.space2,
      borderRadius: radii.md,
      backgroundColor: colors.action.primary,
    },
    message: { flex: 1, paddingVertical: spacing.space3 },
    action: {
      minHeight: 44,
      justifyContent: 'center',
      paddingHorizontal: spacing.space3,
      borderRadius: radii.sm,
    },
    pressed: { backgroundColor: colors.overlay.default },
    actionLabel: {
      fontWeight: '600',
      // The dark theme's bar is light, and its accent too light to be read there.
      color: name === 'dark' ? palette.accentOnLight : colors.action.accent,
    },
  });

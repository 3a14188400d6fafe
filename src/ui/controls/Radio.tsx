import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useDescription } from '../accessibility';
import { pressOnSpace } from '../keysAndMouse';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface RadioProps {
  label: string;
  checked: boolean;
  disabled?: boolean;
  description?: string;
  /** Also called when already checked: the caller decides which option is. */
  onPress(): void;
}

export function Radio(props: RadioProps) {
  return <RadioRow {...props} />;
}

export function RadioCard(props: RadioProps) {
  const styles = useThemedStyles(createStyles);
  return <RadioRow {...props} style={[styles.card, props.checked && styles.checkedCard]} />;
}

function RadioRow({
  label,
  checked,
  disabled = false,
  description,
  onPress,
  style,
}: RadioProps & { style?: StyleProp<ViewStyle> }) {
  const styles = useThemedStyles(createStyles);
  const described = useDescription(description);
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={label}
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      {...(!disabled && pressOnSpace(onPress))}
      {...described.of}
      style={({ pressed }) => [
        styles.row,
        style,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <View style={[styles.ring, checked && styles.checkedRing]}>
        {checked && <View style={styles.dot} />}
      </View>
      <View style={styles.texts}>
        <AppText variant="callout">{label}</AppText>
        {!!description && (
          <AppText variant="footnote" tone="tertiary" {...described.text}>
            {description}
          </AppText>
        )}
      </View>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 44,
      borderRadius: radii.xs,
    },
    pressed: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.55 },
    card: {
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    checkedCard: {
      borderColor: colors.action.accent,
      backgroundColor: colors.background.accentSoft,
    },
    ring: {
      width: 20,
      height: 20,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.full,
    },
    checkedRing: { borderWidth: 2, borderColor: colors.action.accent },
    dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: colors.action.accent },
    texts: { flex: 1 },
  });

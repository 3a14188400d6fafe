import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Switch } from '../../platform/screen/switch';
import { useDescription } from '../accessibility';
import { pressOnSpace } from '../keysAndMouse';
import { AppText } from '../text/AppText';
import { type AppTheme, palette, useAppTheme, useThemedStyles } from '../theme/theme';

interface SwitchRowProps {
  label: string;
  value: boolean;
  description?: string;
  leading?: ReactNode;
  accessibilityLabel?: string;
  disabled?: boolean;
  onValueChange(value: boolean): void;
}

/** A tap anywhere on the row flips the switch; the switch itself can be slid. */
export function SwitchRow({
  label,
  value,
  description,
  leading,
  accessibilityLabel = label,
  disabled = false,
  onValueChange,
}: SwitchRowProps) {
  const styles = useThemedStyles(createStyles);
  const described = useDescription(description);
  const flip = () => onValueChange(!value);
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={accessibilityLabel}
      aria-checked={value}
      disabled={disabled}
      onPress={flip}
      {...(!disabled && pressOnSpace(flip))}
      {...described.of}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
    >
      {leading}
      <View style={styles.texts}>
        <AppText>{label}</AppText>
        {!!description && (
          <AppText variant="subhead" tone="tertiary" {...described.text}>
            {description}
          </AppText>
        )}
      </View>
      <Knob value={value} disabled={disabled} onValueChange={onValueChange} />
    </Pressable>
  );
}

/** The switch alone, for a row that does more than switch. `label` is only spoken. */
export function Toggle({
  label,
  value,
  onValueChange,
}: Pick<SwitchRowProps, 'label' | 'value' | 'onValueChange'>) {
  const flip = () => onValueChange(!value);
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={label}
      aria-checked={value}
      hitSlop={8}
      onPress={flip}
      {...pressOnSpace(flip)}
    >
      <Knob value={value} onValueChange={onValueChange} />
    </Pressable>
  );
}

function Knob({
  value,
  disabled,
  onValueChange,
}: Pick<SwitchRowProps, 'value' | 'disabled' | 'onValueChange'>) {
  const { colors } = useAppTheme();
  return (
    <View aria-hidden>
      <Switch
        value={value}
        disabled={disabled}
        onValueChange={onValueChange}
        trackColor={{ false: colors.border.strong, true: colors.action.accent }}
        ios_backgroundColor={colors.border.strong}
        thumbColor={palette.white}
      />
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space4,
      minHeight: 56,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.55 },
    texts: { flex: 1 },
  });

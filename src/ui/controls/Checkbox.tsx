import { Pressable, StyleSheet, View } from 'react-native';
import { Icon } from '../icons/Icon';
import { pressOnSpace } from '../keysAndMouse';
import { AppText, type TextVariant } from '../text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';

interface CheckboxProps {
  /** May be empty where a list row says what is checked. */
  label: string;
  accessibilityLabel?: string;
  checked: boolean;
  disabled?: boolean;
  /** Some of what the box stands for is checked. */
  indeterminate?: boolean;
  labelVariant?: TextVariant;
  onChange(checked: boolean): void;
}

export function Checkbox({
  label,
  accessibilityLabel = label,
  checked,
  disabled = false,
  indeterminate = false,
  labelVariant = 'callout',
  onChange,
}: CheckboxProps) {
  const styles = useThemedStyles(createStyles);
  const toggle = () => onChange(!checked);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={accessibilityLabel}
      aria-checked={indeterminate ? 'mixed' : checked}
      disabled={disabled}
      onPress={toggle}
      {...(!disabled && pressOnSpace(toggle))}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
    >
      <CheckMark checked={checked} indeterminate={indeterminate} />
      {label !== '' && (
        <AppText variant={labelVariant} style={styles.label}>
          {label}
        </AppText>
      )}
    </Pressable>
  );
}

/** The box alone, for a row that is itself the check box. */
export function CheckMark({
  checked,
  indeterminate,
}: Pick<CheckboxProps, 'checked' | 'indeterminate'>) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.box, (checked || indeterminate) && styles.filledBox]}>
      {(checked || indeterminate) && (
        <Icon name={indeterminate ? 'minus' : 'check'} size={16} color={colors.icon.inverse} />
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      minHeight: 44,
      borderRadius: radii.xs,
    },
    pressed: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.55 },
    box: {
      width: 20,
      height: 20,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.xs,
      backgroundColor: colors.surface.primary,
    },
    filledBox: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
    label: { flexShrink: 1 },
  });

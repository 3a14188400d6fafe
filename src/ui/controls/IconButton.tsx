import type { ComponentProps } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { Icon, type IconName } from '../icons/Icon';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';

interface IconButtonProps extends Omit<ComponentProps<typeof Pressable>, 'children'> {
  icon: IconName;
  size?: number;
  /** By default the theme's primary icon colour. */
  color?: string;
  variant?: 'ghost' | 'subtle';
  disabled?: boolean;
  /** Names the action: the button shows no text. */
  accessibilityLabel: string;
}

/** The caller's `style` and `hitSlop` take the place of the kit's. */
export function IconButton({
  icon,
  size = 28,
  color,
  variant = 'ghost',
  disabled = false,
  ...rest
}: IconButtonProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      hitSlop={4}
      style={({ pressed }) => [
        styles.box,
        variant === 'subtle' && styles.subtle,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
      {...rest}
    >
      <Icon name={icon} size={size} color={disabled ? colors.icon.disabled : color} />
    </Pressable>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    box: {
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
    },
    subtle: { backgroundColor: colors.background.subtle },
    pressed: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.6 },
  });

import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useDescription } from '../accessibility';
import { Icon } from '../icons/Icon';
import { AppText } from '../text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';

interface SelectFieldProps {
  accessibilityLabel: string;
  value: string;
  placeholder?: string;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  onPress(): void;
}

/** Looks like an input; its value comes from a picker. */
export function SelectField({ value, placeholder, style, ...button }: SelectFieldProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const described = useDescription(value);
  return (
    <Pressable
      accessibilityRole="button"
      {...button}
      {...described.of}
      style={({ pressed }) => [
        styles.field,
        (pressed || button.disabled) && styles.grey,
        button.disabled && styles.disabled,
        style,
      ]}
    >
      <AppText
        tone={value ? 'primary' : 'tertiary'}
        numberOfLines={2}
        style={styles.value}
        {...described.text}
      >
        {value || placeholder}
      </AppText>
      <Icon name="chevron-down" size={20} color={colors.icon.secondary} />
    </Pressable>
  );
}

/** Names what stands in it as an input's label does. */
export function Labelled({ label, children }: { label: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.labelled}>
      <AppText variant="subhead">{label}</AppText>
      {children}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    field: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minHeight: 48,
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space2,
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.md,
      backgroundColor: colors.surface.primary,
    },
    grey: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.55 },
    value: { flex: 1 },
    labelled: { gap: spacing.space2, marginBottom: spacing.space4 },
  });

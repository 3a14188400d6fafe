import type { ReactNode } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { chosen } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface FilterChipProps {
  label: string;
  selected: boolean;
  /** A small picture. */
  leading?: ReactNode;
  accessibilityLabel?: string;
  onPress(): void;
}

export function FilterChip({
  label,
  selected,
  leading,
  accessibilityLabel = label,
  onPress,
}: FilterChipProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      {...chosen(selected)}
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        !!leading && styles.withPicture,
        selected && styles.selected,
        pressed && styles.pressed,
      ]}
    >
      {({ pressed }) => (
        <>
          {leading}
          <AppText
            variant="subhead"
            tone={selected && !pressed ? 'inverse' : 'primary'}
            numberOfLines={1}
            style={[styles.label, selected && styles.selectedLabel]}
          >
            {label}
          </AppText>
        </>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    chip: {
      flexDirection: 'row',
      gap: spacing.space2,
      maxWidth: '100%',
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.space4,
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.full,
    },
    withPicture: { paddingLeft: spacing.space2 },
    selected: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
    pressed: { backgroundColor: colors.background.selected },
    label: { flexShrink: 1 },
    selectedLabel: { fontWeight: '600' },
  });

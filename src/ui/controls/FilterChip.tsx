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
            style={[styles.label, selected && styles.selectedLabel]}
          >
            {label}
          </AppText>
        </>
      )}
    </Pressable>
  );
}

const HEIGHT = 44;

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    chip: {
      flexDirection: 'row',
      gap: spacing.space2,
      maxWidth: '100%',
      minHeight: HEIGHT,
      alignItems: 'center',
      justifyContent: 'center',
      paddingVertical: spacing.space1,
      paddingHorizontal: spacing.space4,
      borderWidth: 1,
      borderColor: colors.border.strong,
      // Unlike `full`, it leaves room for the corners of several lines.
      borderRadius: HEIGHT / 2,
    },
    withPicture: { paddingLeft: spacing.space2 },
    selected: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
    pressed: { backgroundColor: colors.background.selected },
    label: { flexShrink: 1 },
    selectedLabel: { fontWeight: '600' },
  });

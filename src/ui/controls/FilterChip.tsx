import { Pressable, StyleSheet } from 'react-native';
import { chosen } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface FilterChipProps {
  label: string;
  selected: boolean;
  accessibilityLabel?: string;
  onPress(): void;
}

export function FilterChip({
  label,
  selected,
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
      style={({ pressed }) => [styles.chip, selected && styles.selected, pressed && styles.pressed]}
    >
      {({ pressed }) => (
        <AppText
          variant="subhead"
          tone={selected && !pressed ? 'inverse' : 'primary'}
          style={selected && styles.selectedLabel}
        >
          {label}
        </AppText>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    chip: {
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.space4,
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.full,
    },
    selected: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
    pressed: { backgroundColor: colors.background.selected },
    selectedLabel: { fontWeight: '600' },
  });

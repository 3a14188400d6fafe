import { Pressable, StyleSheet, View } from 'react-native';
import { pressOnSpace } from '../keysAndMouse';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface SegmentedControlProps<Value extends string | number> {
  value: Value;
  options: readonly { value: Value; label: string }[];
  /** Also called for the option that is selected already. */
  onChange(value: NoInfer<Value>): void;
}

export function SegmentedControl<Value extends string | number>({
  value,
  options,
  onChange,
}: SegmentedControlProps<Value>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View accessibilityRole="tablist" style={styles.track}>
      {options.map(option => {
        const isSelected = option.value === value;
        const select = () => onChange(option.value);
        return (
          <Pressable
            key={option.value}
            accessibilityRole="tab"
            accessibilityLabel={option.label}
            aria-selected={isSelected}
            onPress={select}
            {...pressOnSpace(select)}
            style={({ pressed }) => [
              styles.segment,
              isSelected && styles.selected,
              pressed && styles.pressed,
            ]}
          >
            <AppText variant="subhead" style={[styles.label, isSelected && styles.selectedLabel]}>
              {option.label}
            </AppText>
          </Pressable>
        );
      })}
    </View>
  );
}

const createStyles = ({ colors, edge, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    track: {
      flexDirection: 'row',
      padding: 3,
      borderRadius: radii.lg,
      backgroundColor: colors.background.selected,
    },
    segment: {
      flex: 1,
      minHeight: 38,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.space1,
      borderRadius: radii.md,
    },
    selected: {
      ...edge,
      backgroundColor: colors.surface.primary,
      ...shadows.low,
    },
    pressed: { backgroundColor: colors.background.selected },
    label: { textAlign: 'center' },
    selectedLabel: { fontWeight: '600' },
  });

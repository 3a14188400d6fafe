import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../ui';

/** Shows whether something is selected. What it stands in takes the press. */
export function SelectionMark({ isSelected }: { isSelected: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.circle, isSelected && styles.filled]}>
      {isSelected && (
        <AppText variant="caption" tone="inverse">
          ✓
        </AppText>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    circle: {
      width: 22,
      height: 22,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.full,
    },
    filled: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
  });

import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { type AppTheme, useThemedStyles } from '../theme/theme';

/** The white bar at the bottom edge. Its buttons share the width; the main one comes last. */
export function ActionBar({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <SafeAreaView edges={['bottom']} style={styles.bar}>
      <View style={styles.row}>
        {Children.map(children, child => child && <View style={styles.place}>{child}</View>)}
      </View>
    </SafeAreaView>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
      backgroundColor: colors.surface.primary,
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      // With more, two large buttons would not fit the narrowest phone.
      gap: spacing.space2,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
    },
    place: { flex: 1 },
  });

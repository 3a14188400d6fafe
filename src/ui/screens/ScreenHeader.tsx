import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { AppText } from '../text/AppText';
import { useTextScale } from '../text/useTextScale';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface ScreenHeaderProps {
  title: string;
  /** As a rule the back button. */
  left?: ReactNode;
  right?: ReactNode;
}

/** Stands at the very top: the page around it adds no inset there. */
export function ScreenHeader({ title, left, right }: ScreenHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const scale = useTextScale();
  return (
    <SafeAreaView edges={['top']} style={styles.header}>
      <View style={styles.row}>
        {left}
        <AppText
          variant="title1"
          role={title ? 'heading' : undefined}
          numberOfLines={Math.ceil(scale)}
          style={styles.title}
        >
          {title}
        </AppText>
        {right && <View style={styles.actions}>{right}</View>}
      </View>
    </SafeAreaView>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    header: { backgroundColor: colors.background.canvas },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minHeight: 56,
      paddingHorizontal: spacing.space2,
    },
    title: { flex: 1, paddingHorizontal: spacing.space2, fontSize: 18 },
    actions: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1 },
  });

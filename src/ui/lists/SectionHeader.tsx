import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { subheading } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface SectionHeaderProps {
  title: string;
  action?: ReactNode;
}

export function SectionHeader({ title, action }: SectionHeaderProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <AppText variant="subhead" {...subheading} style={styles.title}>
        {title}
      </AppText>
      {action}
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.space2,
      minHeight: 40,
    },
    title: { flexShrink: 1, fontWeight: '600' },
  });

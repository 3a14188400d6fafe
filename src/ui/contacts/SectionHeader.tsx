import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { subheading } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface SectionHeaderProps {
  title: string;
  /** It stays at the top while its rows scroll. */
  sticky?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The filled bar above a section of contacts. */
export function SectionHeader({ title, sticky = false, style }: SectionHeaderProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.bar, sticky && styles.sticky, style]}>
      <AppText variant="subhead" tone="secondary" {...subheading} style={styles.title}>
        {title}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space1,
      backgroundColor: colors.background.subtle,
    },
    sticky: { backgroundColor: colors.background.selected },
    title: { fontWeight: '500' },
  });

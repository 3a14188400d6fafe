import { StyleSheet, View } from 'react-native';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface BadgeProps {
  /** A number above 99 is shown as "99+", a text as it is. */
  value?: number | string;
  label?: string;
}

export const countText = (count: number) => (count > 99 ? '99+' : String(count));

/** The caller places it and shows it only when there is something to count. */
export function Badge({ value = '', label }: BadgeProps) {
  const styles = useThemedStyles(createStyles);
  const text = typeof value === 'number' ? countText(value) : value;
  return (
    <View style={styles.pill}>
      <AppText
        variant="caption"
        tone="inverse"
        accessibilityLabel={label ?? text}
        style={styles.text}
      >
        {text}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    pill: {
      minWidth: 18,
      minHeight: 18,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.space1,
      borderRadius: radii.full,
      backgroundColor: colors.status.danger,
    },
    text: { fontSize: 10, lineHeight: 14, fontWeight: '600' },
  });

import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';

/** A line of the system, in the middle of the conversation. */
export function Notice({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.notice}>
      <AppText tone="tertiary" style={styles.chip}>
        {text}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    notice: {
      alignItems: 'center',
      paddingHorizontal: spacing.space8,
      paddingVertical: spacing.space2,
    },
    chip: {
      paddingHorizontal: spacing.space2,
      paddingVertical: 2,
      borderRadius: radii.sm,
      backgroundColor: colors.background.selected,
      fontSize: 12,
      lineHeight: 18,
      textAlign: 'center',
    },
  });

import { StyleSheet, View } from 'react-native';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { AppText } from './AppText';

/** A role or a state beside a name. */
export function Tag({
  text,
  tone = 'accent',
}: {
  text: string;
  tone?: 'accent' | 'success' | 'warning' | 'danger' | 'quiet';
}) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [backgroundColor, color] = {
    accent: [colors.background.accentSoft, colors.action.accentPressed],
    success: [colors.status.successSoft, colors.status.success],
    warning: [colors.status.warningSoft, colors.status.warning],
    danger: [colors.status.dangerSoft, colors.status.danger],
    quiet: [colors.background.selected, colors.text.secondary],
  }[tone];
  return (
    <View style={[styles.tag, { backgroundColor }]}>
      <AppText variant="caption" style={{ color }}>
        {text}
      </AppText>
    </View>
  );
}

const createStyles = ({ radii, spacing }: AppTheme) =>
  StyleSheet.create({
    tag: { paddingHorizontal: spacing.space1, paddingVertical: 1, borderRadius: radii.xs },
  });

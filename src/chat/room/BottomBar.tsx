import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { useBottomEdge } from '../../ui/screens/useBottomEdge';

export function BottomBar({ children }: { children: ReactNode }) {
  const { spacing } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const paddingBottom = Math.max(useBottomEdge(), spacing.space2);
  return <View style={[styles.bar, { paddingBottom }]}>{children}</View>;
}

/** In place of the input: why the user can't write here. */
export function BarNotice({ icon, text }: { icon: IconName; text: string }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.notice}>
      <Icon name={icon} size={20} color={colors.icon.secondary} />
      <AppText variant="subhead" tone="tertiary">
        {text}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      paddingTop: spacing.space2,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
      backgroundColor: colors.surface.primary,
    },
    notice: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.space2,
      minHeight: 44,
    },
  });

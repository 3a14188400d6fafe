import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { useIsKeyboardUp } from '../../ui/screens/useIsKeyboardUp';

/** Stands clear of the system's gesture area, which the keyboard covers while it is up. */
export function BottomBar({ children }: { children: ReactNode }) {
  const { spacing } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const isKeyboardUp = useIsKeyboardUp();
  return (
    <View
      style={[
        styles.bar,
        { paddingBottom: isKeyboardUp ? spacing.space2 : Math.max(bottom, spacing.space2) },
      ]}
    >
      {children}
    </View>
  );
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

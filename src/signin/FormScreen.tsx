import type { ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet } from 'react-native';
import { device } from '../platform/device';
import { AppText, type AppTheme, Screen, useThemedStyles } from '../ui';

/** The frame of the sign-in screens: one column that scrolls and stays clear of the keyboard. */
export function FormScreen({
  title,
  description,
  children,
}: {
  title: string;
  description: string;
  children: ReactNode;
}) {
  const styles = useThemedStyles(makeStyles);
  return (
    <Screen safeArea={false}>
      <KeyboardAvoidingView
        style={styles.fill}
        behavior={device.os === 'ios' ? 'padding' : 'height'}
      >
        <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
          <AppText variant="title1" accessibilityRole="header">
            {title}
          </AppText>
          <AppText tone="secondary" style={styles.description}>
            {description}
          </AppText>
          {children}
        </ScrollView>
      </KeyboardAvoidingView>
    </Screen>
  );
}

const makeStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    content: { padding: spacing.space6, gap: spacing.space4 },
    description: { marginTop: -spacing.space3, marginBottom: spacing.space2 },
  });

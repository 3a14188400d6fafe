import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { FormColumn } from '../ui/screens/FormColumn';
import { Screen } from '../ui/screens/Screen';
import { AppText } from '../ui/text/AppText';
import { type AppTheme, useThemedStyles } from '../ui/theme/theme';

/** What the screens behind the first one have in common. */
export function FormScreen({
  title,
  description,
  children,
}: {
  title: string;
  description: string;
  children: ReactNode;
}) {
  const styles = useThemedStyles(createStyles);
  return (
    <Screen safeArea={false}>
      <FormColumn style={styles.form}>
        <AppText variant="title1" accessibilityRole="header">
          {title}
        </AppText>
        <AppText tone="secondary" style={styles.description}>
          {description}
        </AppText>
        {children}
      </FormColumn>
    </Screen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    form: { padding: spacing.space6 },
    description: { marginTop: -spacing.space3, marginBottom: spacing.space2 },
  });

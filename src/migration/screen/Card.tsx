import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SettingsSection } from '../../ui';
import { spacing } from '../../ui/theme/theme';

/** A few centred lines on a white ground. */
export function Card({ children }: { children: ReactNode }) {
  return (
    <SettingsSection>
      <View style={styles.card}>{children}</View>
    </SettingsSection>
  );
}

export const { centred } = StyleSheet.create({ centred: { textAlign: 'center' } });

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: spacing.space3, padding: spacing.space6 },
});

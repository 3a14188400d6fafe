import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SectionHeader } from '..';
import { type AppTheme, useThemedStyles } from '../theme/theme';

/** One component's states under its name. */
export function Sample(props: { name: string; inRow?: boolean; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.sample}>
      <SectionHeader title={props.name} />
      <View style={props.inRow ? styles.row : styles.column}>{props.children}</View>
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    sample: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space4 },
    row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.space3 },
    column: { gap: spacing.space2 },
  });

import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SectionHeader } from '..';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface SampleProps {
  name: string;
  inRow?: boolean;
  /** For what brings its own margins. */
  fillsWidth?: boolean;
  children: ReactNode;
}

/** One component's states under its name. */
export function Sample(props: SampleProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.sample}>
      <SectionHeader title={props.name} />
      <View style={[props.inRow ? styles.row : styles.column, props.fillsWidth && styles.wide]}>
        {props.children}
      </View>
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    sample: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space4 },
    row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.space3 },
    wide: { marginHorizontal: -spacing.space4 },
    column: { gap: spacing.space2 },
  });

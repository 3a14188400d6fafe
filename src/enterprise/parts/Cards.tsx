/** Pages of cards on grey, and their rows. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText, ListRow, useAppTheme } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { useValueWidth } from '../../ui/text/useTextScale';

export function MenuRow(props: { label: string; icon: IconName; onPress(): void }) {
  return (
    <ListRow title={props.label} leading={<Icon name={props.icon} />} onPress={props.onPress} />
  );
}

interface ValueRowProps {
  label: string;
  value?: string;
  /** Stands, paler, for a missing value. */
  placeholder?: string;
  onPress?(): void;
}

export function ValueRow({ label, value, placeholder, onPress }: ValueRowProps) {
  const { colors } = useAppTheme();
  const color = value ? colors.text.secondary : colors.text.disabled;
  const width = useValueWidth();
  return (
    <ListRow
      title={label}
      onPress={onPress}
      trailing={
        <AppText
          variant="subhead"
          numberOfLines={1}
          selectable={!onPress}
          style={[width, { color }]}
        >
          {value || placeholder}
        </AppText>
      }
    />
  );
}

/** The control stands outside of the row, where a screen reader reaches it by itself. */
export function WithControl({ control, children }: { control: ReactNode; children: ReactNode }) {
  const { spacing } = useAppTheme();
  return (
    <View style={[styles.pair, { paddingRight: spacing.space2 }]}>
      <View style={styles.row}>{children}</View>
      {control}
    </View>
  );
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', alignItems: 'center' },
  row: { flex: 1 },
});

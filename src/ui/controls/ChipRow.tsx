import { StyleSheet, View } from 'react-native';
import { spacing } from '../theme/theme';
import { FilterChip } from './FilterChip';

interface ChipRowProps<Value> {
  /** None is highlighted for a value that no chip has. */
  value: unknown;
  options: readonly { value: Value; label: string }[];
  onChange(value: Value): void;
}

/** One choice among chips, on as many lines as they need. */
export function ChipRow<Value>({ value, options, onChange }: ChipRowProps<Value>) {
  return (
    <View style={styles.row}>
      {options.map(option => (
        <FilterChip
          key={`${option.label} ${option.value}`}
          label={option.label}
          selected={option.value === value}
          onPress={() => onChange(option.value)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
});

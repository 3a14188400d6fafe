import { StyleSheet, View } from 'react-native';
import { AppText, FilterChip } from '../ui';
import { spacing } from '../ui/theme/theme';
import {
  DOCUMENT_TYPES,
  MESSAGE_TYPES,
  type SearchCategory,
  type SearchFilters,
  SORTS,
} from './categories';

interface Props {
  category: SearchCategory;
  filters: SearchFilters;
  onChange(filters: SearchFilters): void;
}

export function FilterBar({ category, filters, onChange }: Props) {
  const { msgTypes = [], docTypes = [] } = filters;
  const sorts = SORTS[category];
  const sort = filters.sort ?? sorts[0]?.key;
  if (!sort) return null;
  return (
    <View style={styles.bar}>
      {category === 'message' && (
        <Chips
          label="消息类型"
          chips={MESSAGE_TYPES}
          chosen={msgTypes}
          onPress={key => onChange({ ...filters, msgTypes: toggled(msgTypes, key) })}
        />
      )}
      {category === 'file' && (
        <Chips
          label="文档类型"
          chips={DOCUMENT_TYPES}
          chosen={docTypes}
          onPress={key => onChange({ ...filters, docTypes: toggled(docTypes, key) })}
        />
      )}
      <Chips
        label="排序"
        chips={sorts}
        chosen={[sort]}
        onPress={key => onChange({ ...filters, sort: key })}
      />
    </View>
  );
}

const toggled = <Key,>(keys: readonly Key[], key: Key) =>
  keys.includes(key) ? keys.filter(other => other !== key) : [...keys, key];

interface ChipsProps<Key> {
  label: string;
  chips: readonly { key: Key; label: string }[];
  chosen: readonly NoInfer<Key>[];
  onPress(key: Key): void;
}

function Chips<Key extends string>({ label, chips, chosen, onPress }: ChipsProps<Key>) {
  return (
    <View role="group" aria-label={label} style={styles.row}>
      <AppText variant="footnote" tone="tertiary" style={styles.label}>
        {label}
      </AppText>
      <View style={styles.chips}>
        {chips.map(({ key, label }) => (
          <FilterChip
            key={key}
            label={label}
            selected={chosen.includes(key)}
            onPress={() => onPress(key)}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { gap: spacing.space2, paddingVertical: spacing.space2, paddingHorizontal: spacing.space4 },
  row: { flexDirection: 'row', alignItems: 'baseline', gap: spacing.space2 },
  label: { minWidth: 52 },
  chips: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
});

import { FlatList, StyleSheet, View } from 'react-native';
import type { TenantCustomerFilter } from '../../im/organizations/customerApi';
import type { EnterpriseMember } from '../../im/organizations/records';
import {
  type AppTheme,
  FilterChip,
  SearchBar,
  SegmentedControl,
  sidewaysStrip,
  useThemedStyles,
} from '../../ui';
import { employeeName } from './customers';

export type Narrowing = Omit<TenantCustomerFilter, 'tenantId'>;

export const STATUSES = [
  { value: 1, label: '好友和客户' },
  { value: 2, label: '仅客户' },
];
const ANY_STATUS = { value: 0, label: '全部' };

interface Props {
  employees: readonly EnterpriseMember[];
  narrowing: Narrowing;
  onChange(change: Narrowing): void;
}

export function CustomerFilters({ employees, narrowing, onChange }: Props) {
  const styles = useThemedStyles(createStyles);
  const chip = (label: string, employeeId?: string) => {
    const isSelected = narrowing.employeeId === employeeId;
    return (
      <FilterChip
        label={label}
        accessibilityLabel={`筛选员工：${label}`}
        selected={isSelected}
        onPress={() => onChange({ employeeId: isSelected ? undefined : employeeId })}
      />
    );
  };
  return (
    <View>
      <SearchBar
        placeholder="搜索客户"
        value={narrowing.keyword ?? ''}
        onChangeText={keyword => onChange({ keyword })}
      />
      <View style={styles.statuses}>
        <SegmentedControl
          value={narrowing.customerStatus ?? ANY_STATUS.value}
          options={[ANY_STATUS, ...STATUSES]}
          onChange={status => onChange({ customerStatus: status || undefined })}
        />
      </View>
      <FlatList
        {...sidewaysStrip}
        data={employees}
        keyExtractor={({ id }) => id}
        ListHeaderComponent={chip('全部')}
        renderItem={({ item }) => chip(employeeName(item), item.userId)}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.chips}
      />
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    statuses: { paddingHorizontal: spacing.space4 },
    chips: {
      gap: spacing.space2,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
    },
  });

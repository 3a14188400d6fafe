/** The fields of the character form. What they ask for stands in them until they are filled. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isDateKey, toDateKeyFromDate } from '../../core/time/calendar';
import {
  AppText,
  type AppTheme,
  BottomSheet,
  FilterChip,
  Input,
  SelectField,
  Textarea,
  useThemedStyles,
} from '../../ui';
import { DateTimePicker } from '../../ui/pickers/DateTimePicker';
import { MBTI_TYPES } from './choices';

/** Characters. The service takes all fields of a character together. */
const LONGEST = 5000;

interface FieldProps {
  value: string;
  onChange(value: string): void;
}

export function TextField(props: FieldProps & { label: string; isTall?: boolean }) {
  const { label, value, onChange } = props;
  const Field = props.isTall ? Textarea : Input;
  return (
    <Field
      placeholder={label}
      accessibilityLabel={label}
      maxLength={LONGEST}
      value={value}
      onChangeText={onChange}
    />
  );
}

export function BirthDateField({ value, onChange }: FieldProps) {
  const styles = useThemedStyles(createStyles);
  const [isOpen, setIsOpen] = useState(false);
  const today = toDateKeyFromDate(Date.now());
  return (
    <>
      <SelectField
        accessibilityLabel="出生日期"
        placeholder="出生日期"
        value={value}
        style={styles.field}
        onPress={() => setIsOpen(true)}
      />
      {isOpen && (
        <DateTimePicker
          title="出生日期"
          mode="date"
          value={isDateKey(value) && value <= today ? value : today}
          latest={today}
          onChange={onChange}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  );
}

export function MbtiField({ value, onChange }: FieldProps) {
  const styles = useThemedStyles(createStyles);
  const [isOpen, setIsOpen] = useState(false);
  function choose(type: string) {
    onChange(type);
    setIsOpen(false);
  }
  return (
    <>
      <SelectField
        accessibilityLabel="MBTI 类型"
        placeholder="MBTI 类型"
        value={value}
        style={styles.field}
        onPress={() => setIsOpen(true)}
      />
      <BottomSheet visible={isOpen} title="选择 MBTI 类型" onClose={() => setIsOpen(false)}>
        <View style={styles.grid}>
          {MBTI_TYPES.map(row => (
            <View key={row[0]} style={styles.gridRow}>
              {row.map(type => (
                <View key={type} style={styles.cell}>
                  <FilterChip label={type} selected={type === value} onPress={() => choose(type)} />
                </View>
              ))}
            </View>
          ))}
        </View>
      </BottomSheet>
    </>
  );
}

export function Heading({ title, hint }: { title: string; hint?: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.heading}>
      <AppText variant="headline" role="heading">
        {title}
      </AppText>
      {!!hint && (
        <AppText variant="footnote" tone="tertiary">
          {hint}
        </AppText>
      )}
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    field: { marginBottom: spacing.space4 },
    grid: { gap: spacing.space2, padding: spacing.space4, paddingTop: spacing.space2 },
    gridRow: { flexDirection: 'row', gap: spacing.space2 },
    cell: { flex: 1 },
    heading: { gap: spacing.space1, marginTop: spacing.space2, marginBottom: spacing.space3 },
  });

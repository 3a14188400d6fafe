/** Picks a day or a time of day: with the system's picker where there is one, else in columns. */
import { StyleSheet, View } from 'react-native';
import {
  dayIn,
  dayOf,
  daysInMonth,
  localTime,
  monthOf,
  toClockTime,
  toDateKeyFromDate,
  twoDigits,
} from '../../core/time/calendar';
import { systemPicker } from '../../platform/screen/systemPicker';
import { Button } from '../controls/Button';
import { BottomSheet } from '../overlays/BottomSheet';
import { spacing, useAppTheme } from '../theme/theme';
import { type Column, ColumnPicker } from './ColumnPicker';

interface DateTimePickerProps {
  title: string;
  mode: 'date' | 'time';
  /** "YYYY-MM-DD" or "HH:mm". */
  value: string;
  /** Of a date. */
  earliest?: string;
  latest?: string;
  /** What a screen reader calls the button that ends it. */
  doneLabel?: string;
  testID?: string;
  /** At every turn of a wheel, not only at the end. */
  onChange(value: string): void;
  onClose(): void;
}

/** Open while it is drawn. */
export function DateTimePicker(props: DateTimePickerProps) {
  const { title, mode, value, earliest, latest, testID, onChange, onClose } = props;
  const theme = useAppTheme();
  const isDate = mode === 'date';
  const picker = systemPicker ? (
    <systemPicker.Picker
      mode={mode}
      // A day at noon: for a birthday of long ago the system's clock and JavaScript's differ by an hour.
      // A time on a day whose clocks don't change, so that it has every time.
      value={isDate ? localTime(value, '12:00') : localTime('2001-01-01', value)}
      earliest={earliest ? localTime(earliest) : undefined}
      latest={latest ? localTime(latest, '23:59') : undefined}
      theme={theme.name}
      testID={testID}
      onChange={picked => onChange(isDate ? toDateKeyFromDate(picked) : toClockTime(picked))}
      onClose={onClose}
    />
  ) : (
    <View testID={testID} style={styles.columns}>
      <ColumnPicker columns={isDate ? dateColumns(props) : timeColumns(props)} />
    </View>
  );
  if (systemPicker?.kind === 'dialog') return picker;

  const finish = () => {
    // What it opened on may be a mere suggestion, which the person has now agreed to.
    onChange(value);
    onClose();
  };
  return (
    <BottomSheet visible title={title} onClose={onClose}>
      <View style={styles.sheet}>
        {picker}
        <Button
          size="large"
          title="完成"
          accessibilityLabel={props.doneLabel ?? '完成选择时间'}
          onPress={finish}
        />
      </View>
    </BottomSheet>
  );
}

function dateColumns(props: DateTimePickerProps): Column[] {
  const { value, earliest = '1900-01-01', latest = '2100-12-31', onChange } = props;
  const date = { ...monthOf(value), day: dayOf(value) };
  const [first, last] = [monthOf(earliest), monthOf(latest)];
  const column = (title: string, part: keyof typeof date, from: number, to: number): Column => ({
    title,
    options: numbers(from, to),
    value: twoDigits(date[part]),
    labelOf: option => `${Number(option)}${title}`,
    onChange(option) {
      const { day, ...month } = { ...date, [part]: Number(option) };
      const picked = dayIn(month, day);
      if (picked < earliest) onChange(earliest);
      else if (picked > latest) onChange(latest);
      else onChange(picked);
    },
  });
  const [isFirstYear, isLastYear] = [date.year === first.year, date.year === last.year];
  return [
    column('年', 'year', first.year, last.year),
    column('月', 'month', isFirstYear ? first.month : 1, isLastYear ? last.month : 12),
    column(
      '日',
      'day',
      isFirstYear && date.month === first.month ? dayOf(earliest) : 1,
      isLastYear && date.month === last.month ? dayOf(latest) : daysInMonth(date.year, date.month),
    ),
  ];
}

function timeColumns({ value, onChange }: DateTimePickerProps): Column[] {
  const [hour = '00', minute = '00'] = value.split(':');
  return [
    {
      title: '时',
      options: numbers(0, 23),
      value: hour,
      onChange: to => onChange(`${to}:${minute}`),
    },
    {
      title: '分',
      options: numbers(0, 59),
      value: minute,
      onChange: to => onChange(`${hour}:${to}`),
    },
  ];
}

const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => twoDigits(from + index));

const styles = StyleSheet.create({
  sheet: { flexShrink: 1, gap: spacing.space4, padding: spacing.space4, paddingTop: 0 },
  columns: { flexShrink: 1 },
});

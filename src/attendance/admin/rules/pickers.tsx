import { useState } from 'react';
import {
  dayIn,
  dayOf,
  daysInMonth,
  isDateKey,
  monthOf,
  toDateKeyFromDate,
  twoDigits,
} from '../../../core/time/calendar';
import { ColumnDialog, Labelled, SelectField } from '../../../ui';
import type { Column } from '../../../ui/pickers/ColumnPicker';

const numbers = (count: number, first: number, step = 1) =>
  Array.from({ length: count }, (_, index) => twoDigits(first + index * step));

const HOUR_OPTIONS = numbers(24, 0);
const MINUTE_OPTIONS = numbers(12, 0, 5);

const column = (
  title: string,
  options: readonly string[],
  value: string,
  onChange: (option: string) => void,
): Column => ({ title, options, value, onChange, labelOf: option => `${option} ${title}` });

interface TimeFieldProps {
  label: string;
  accessibilityLabel?: string;
  value: string | null | undefined;
  placeholder?: string;
  disabled?: boolean;
  onChange(time: string): void;
}

export function TimeField(props: TimeFieldProps) {
  const { label, accessibilityLabel = label, value, placeholder = '请选择', onChange } = props;
  const [picked, setPicked] = useState<{ hour: string; minute: string }>();
  const open = () => {
    const [hour = '', minute = ''] = value?.split(':') ?? [];
    setPicked({ hour: hour.padStart(2, '0'), minute: minute.padStart(2, '0') });
  };
  const close = () => setPicked(undefined);
  return (
    <Labelled label={label}>
      <SelectField
        accessibilityLabel={accessibilityLabel}
        value={value ?? ''}
        placeholder={placeholder}
        disabled={props.disabled}
        onPress={open}
      />
      {picked && (
        <ColumnDialog
          title="选择时间"
          columns={[
            column('时', HOUR_OPTIONS, picked.hour, hour => setPicked({ ...picked, hour })),
            column('分', MINUTE_OPTIONS, picked.minute, minute => setPicked({ ...picked, minute })),
          ]}
          onConfirm={() => {
            onChange(`${picked.hour}:${picked.minute}`);
            close();
          }}
          onCancel={close}
        />
      )}
    </Labelled>
  );
}

interface DatePickerProps {
  mode: 'month' | 'day';
  /** "YYYY-MM" or "YYYY-MM-DD", as is the result. */
  value: string;
  onConfirm(value: string): void;
  onClose(): void;
}

export function AttendanceDatePicker({ mode, value, onConfirm, onClose }: DatePickerProps) {
  const today = toDateKeyFromDate(Date.now());
  const [date, setDate] = useState([value, `${value}-01`].find(isDateKey) ?? today);
  const parts = { ...monthOf(date), day: dayOf(date) };
  const columnOf = (title: string, part: keyof typeof parts, options: string[]) =>
    column(title, options, twoDigits(parts[part]), option => {
      const { day, ...month } = { ...parts, [part]: Number(option) };
      setDate(dayIn(month, day));
    });
  const yearAndMonth = [
    columnOf('年', 'year', numbers(11, monthOf(today).year - 5)),
    columnOf('月', 'month', numbers(12, 1)),
  ];
  const days = columnOf('日', 'day', numbers(daysInMonth(parts.year, parts.month), 1));
  return (
    <ColumnDialog
      title={mode === 'day' ? '选择日期' : '选择月份'}
      columns={mode === 'day' ? [...yearAndMonth, days] : yearAndMonth}
      onConfirm={() => {
        onConfirm(mode === 'day' ? date : date.slice(0, 7));
        onClose();
      }}
      onCancel={onClose}
    />
  );
}

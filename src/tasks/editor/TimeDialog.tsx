import { useState } from 'react';
import {
  addDays,
  localTime,
  toClockTime,
  toDateKeyFromDate,
  twoDigits,
} from '../../core/time/calendar';
import { ColumnDialog, TextButton } from '../../ui';
import { parseServerDateTime } from '../taskTimes';

interface Props {
  title: string;
  value: string;
  /** With '' when the time is taken away. */
  onPick(time: string): void;
  onClose(): void;
}

const DAYS_BACK = 30;
const DAYS_AHEAD = 365;
const HALF_HOURS = Array.from(
  { length: 48 },
  (_, index) => `${twoDigits(Math.floor(index / 2))}:${index % 2 ? '30' : '00'}`,
);

/** Picks a due or a reminder time. Open while it is drawn. */
export function TimeDialog({ title, value, onPick, onClose }: Props) {
  const [first] = useState(() => parseServerDateTime(value) ?? suggestion());
  const [date, setDate] = useState(toDateKeyFromDate(first));
  const [time, setTime] = useState(toClockTime(first));
  const [dates] = useState(() => buildDateOptions(date));
  const pick = (picked: string) => {
    onPick(picked);
    onClose();
  };
  return (
    <ColumnDialog
      title={title}
      columns={[
        { title: '日期', options: dates, value: date, onChange: setDate },
        { title: '时间', options: HALF_HOURS, value: time, onChange: setTime },
      ]}
      confirmText="完成"
      onConfirm={() => pick(`${date} ${time}:00`)}
      onCancel={onClose}
    >
      {value !== '' && <TextButton title="不设置" onPress={() => pick('')} />}
    </ColumnDialog>
  );
}

/** The end of the working day, while that is still ahead. */
const suggestion = () =>
  Math.max(Date.now(), localTime(toDateKeyFromDate(Date.now()), '18:00').getTime());

function buildDateOptions(current: string): string[] {
  const today = toDateKeyFromDate(Date.now());
  const around = Array.from({ length: DAYS_BACK + 1 + DAYS_AHEAD }, (_, index) =>
    addDays(today, index - DAYS_BACK),
  );
  return [...new Set([...around, current])].sort();
}

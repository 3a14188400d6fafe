import { useState } from 'react';
import { monthOf, shiftMonth } from '../../core/time/calendar';
import { Button, ColumnDialog, ColumnPicker, MonthCalendar, SelectField } from '..';
import { DateTimePicker } from '../pickers/DateTimePicker';
import { Sample } from './Sample';

/** Always the same, so that two screenshots compare. */
const TODAY = '2026-03-18';
const MARKED = new Set(['2026-03-05', TODAY, '2026-03-27']);

export function Pickers() {
  const [date, setDate] = useState(TODAY);
  const [time, setTime] = useState('09:30');
  const [{ year, month }, setMonth] = useState(monthOf(TODAY));
  const [count, setCount] = useState('2');
  const [unit, setUnit] = useState('周');
  const [open, setOpen] = useState<'columns' | 'date' | 'time'>();
  const close = () => setOpen(undefined);
  const columns = [
    { title: '每隔', options: ['1', '2', '3', '4', '5', '6'], value: count, onChange: setCount },
    { title: '单位', options: ['天', '周', '月', '年'], value: unit, onChange: setUnit },
  ];
  return (
    <>
      <Sample name="MonthCalendar" fillsWidth>
        <MonthCalendar
          year={year}
          month={month}
          selectedDate={date}
          markedDates={MARKED}
          onSelectDate={setDate}
          onPrevMonth={() => setMonth(shiftMonth(year, month, -1))}
          onNextMonth={() => setMonth(shiftMonth(year, month, 1))}
          onToday={() => setMonth(monthOf(TODAY))}
        />
      </Sample>
      <Sample name="DateTimePicker">
        <SelectField accessibilityLabel="日期" value={date} onPress={() => setOpen('date')} />
        <SelectField accessibilityLabel="时间" value={time} onPress={() => setOpen('time')} />
        {open === 'date' && (
          <DateTimePicker
            title="日期"
            mode="date"
            value={date}
            onChange={setDate}
            onClose={close}
          />
        )}
        {open === 'time' && (
          <DateTimePicker
            title="时间"
            mode="time"
            value={time}
            onChange={setTime}
            onClose={close}
          />
        )}
      </Sample>
      <Sample name="ColumnPicker">
        <ColumnPicker columns={columns} />
      </Sample>
      <Sample name="ColumnDialog" inRow>
        <Button type="secondary" title="打开" onPress={() => setOpen('columns')} />
        {open === 'columns' && (
          <ColumnDialog title="重复" columns={columns} onConfirm={close} onCancel={close} />
        )}
      </Sample>
    </>
  );
}

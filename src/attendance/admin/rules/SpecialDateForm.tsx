import { useState } from 'react';
import { Input, Labelled, SelectField, useAction } from '../../../ui';
import { attendanceApi } from '../../attendanceApi';
import { ChoiceField } from '../ChoiceField';
import { reloadSpecialDates } from '../queries';
import type { SpecialDate } from '../records';
import { FlagRow, SheetForm, SideBySide } from '../SheetForm';
import { tell } from '../tell';
import { AttendanceDatePicker, TimeField } from './pickers';
import { SPECIAL_DATE_TYPES, withDateType } from './rules';

interface SpecialDateFormProps {
  initial: SpecialDate;
  onSaved(date: SpecialDate): void;
  onCancel(): void;
}

export function SpecialDateForm({ initial, onSaved, onCancel }: SpecialDateFormProps) {
  const [date, setDate] = useState(initial);
  const [isPickingDay, setIsPickingDay] = useState(false);
  const change = (changes: Partial<SpecialDate>) => setDate(was => ({ ...was, ...changes }));
  const store = async () => {
    await attendanceApi.saveAdminSpecialDates([date]);
    void reloadSpecialDates();
  };
  const saving = useAction(store, { failure: '保存特殊日期失败', onDone: () => onSaved(date) });
  const isFilled = date.specialDate !== '' && date.name.trim() !== '';
  const save = () => (isFilled ? saving.run() : tell('请填写日期和名称'));

  return (
    <SheetForm
      cancelLabel="取消特殊日期编辑"
      saveTitle={date.id ? '保存修改' : '保存'}
      saveLabel="保存特殊日期"
      isSaving={saving.isBusy}
      onCancel={onCancel}
      onSave={save}
    >
      <Labelled label="日期">
        <SelectField
          accessibilityLabel="特殊日期"
          value={date.specialDate}
          placeholder="请选择日期"
          onPress={() => setIsPickingDay(true)}
        />
      </Labelled>
      <Input
        label="名称"
        accessibilityLabel="特殊日期名称"
        placeholder="名称"
        value={date.name}
        onChangeText={name => change({ name })}
        onEnter={save}
      />
      <ChoiceField
        label="日期类型"
        accessibilityLabel="特殊日期类型"
        value={date.dateType}
        options={SPECIAL_DATE_TYPES}
        onChange={dateType => setDate(was => withDateType(was, dateType))}
      />
      <FlagRow
        label="需要打卡"
        accessibilityLabel="特殊日期需要打卡"
        value={date.needClock}
        onChange={needClock => change({ needClock })}
      />
      {date.needClock === 1 && (
        <SideBySide>
          <TimeField
            label="上班时间"
            accessibilityLabel="特殊日期上班时间"
            value={date.checkInTime}
            onChange={checkInTime => change({ checkInTime })}
          />
          <TimeField
            label="下班时间"
            accessibilityLabel="特殊日期下班时间"
            value={date.checkOutTime}
            onChange={checkOutTime => change({ checkOutTime })}
          />
        </SideBySide>
      )}
      {isPickingDay && (
        <AttendanceDatePicker
          mode="day"
          value={date.specialDate}
          onConfirm={specialDate => change({ specialDate })}
          onClose={() => setIsPickingDay(false)}
        />
      )}
    </SheetForm>
  );
}

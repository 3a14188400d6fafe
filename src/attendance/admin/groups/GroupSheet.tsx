import { useState } from 'react';
import { BottomSheet, Input, Labelled, SegmentedControl, Textarea, useAction } from '../../../ui';
import { attendanceApi } from '../../attendanceApi';
import { ChoiceField } from '../ChoiceField';
import { NumberField } from '../NumberField';
import { refreshed, reloadGroups } from '../queries';
import type { AttendanceGroup, GroupFields } from '../records';
import { FlagRow, SheetForm, SideBySide } from '../SheetForm';
import { tell } from '../tell';
import { ATTENDANCE_TIMEZONES, formOf, mistakeInGroup, SHIFT_TYPES } from './groupForm';

/** Without a group it makes a new one. */
export function GroupSheet({ group, onClose }: { group?: AttendanceGroup; onClose(): void }) {
  const [changes, setChanges] = useState<Partial<GroupFields>>({});
  const form = { ...formOf(group), ...changes };
  const change = (more: typeof changes) => setChanges(were => ({ ...were, ...more }));

  const store = async () => {
    // What the person left alone is sent as a colleague may have changed it meanwhile.
    const filled = { ...formOf(group && (await refreshed(group))), ...changes };
    const body = { ...filled, name: filled.name.trim() };
    await (group
      ? attendanceApi.updateAdminGroup(group.id, body)
      : attendanceApi.createAdminGroup(body));
    await reloadGroups();
  };
  const saving = useAction(store, { failure: '保存考勤组失败', onDone: onClose });
  const save = () => {
    const mistake = mistakeInGroup(form);
    if (mistake) tell(mistake);
    else void saving.run();
  };

  return (
    <BottomSheet visible title={group ? '编辑考勤组' : '新建考勤组'} onClose={onClose}>
      <SheetForm
        cancelLabel="取消考勤组编辑"
        saveTitle="保存考勤组"
        isSaving={saving.isBusy}
        onCancel={onClose}
        onSave={save}
      >
        <Input
          label="考勤组名称"
          placeholder="请输入考勤组名称"
          value={form.name}
          onChangeText={name => change({ name })}
          onEnter={save}
        />
        <Labelled label="班制类型">
          <SegmentedControl<number>
            value={form.clockType}
            options={SHIFT_TYPES}
            onChange={clockType => change({ clockType })}
          />
        </Labelled>
        <Input
          label="生效日期"
          placeholder="YYYY-MM-DD"
          keyboardType="numbers-and-punctuation"
          value={form.effectiveDate}
          onChangeText={effectiveDate => change({ effectiveDate })}
          onEnter={save}
        />
        <Input
          label="失效日期"
          placeholder="长期有效（YYYY-MM-DD）"
          keyboardType="numbers-and-punctuation"
          value={form.expireDate ?? ''}
          onChangeText={text => change({ expireDate: text || null })}
          onEnter={save}
        />
        <SideBySide>
          <NumberField
            label="迟到宽限（分钟）"
            accessibilityLabel="迟到宽限"
            value={form.lateBufferMinutes}
            onChange={lateBufferMinutes => change({ lateBufferMinutes })}
            onEnter={save}
          />
          <NumberField
            label="早退宽限（分钟）"
            accessibilityLabel="早退宽限"
            value={form.earlyLeaveBufferMinutes}
            onChange={earlyLeaveBufferMinutes => change({ earlyLeaveBufferMinutes })}
            onEnter={save}
          />
        </SideBySide>
        <ChoiceField
          label="时区"
          accessibilityLabel="时区选择"
          value={form.timezone}
          options={ATTENDANCE_TIMEZONES}
          onChange={timezone => change({ timezone })}
        />
        {group && (
          <FlagRow
            label="状态"
            value={form.enabledMark}
            onChange={enabledMark => change({ enabledMark })}
          />
        )}
        <Textarea
          label="说明"
          accessibilityLabel="考勤组说明"
          placeholder="请输入考勤组说明"
          value={form.description}
          onChangeText={description => change({ description })}
        />
      </SheetForm>
    </BottomSheet>
  );
}

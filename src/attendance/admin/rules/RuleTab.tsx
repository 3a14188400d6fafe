import { Checkbox, Labelled, Textarea, useAction } from '../../../ui';
import { attendanceApi } from '../../attendanceApi';
import { NumberField } from '../NumberField';
import { type AttendanceGroup, type AttendanceRule, ShiftType } from '../records';
import { FlagRow, SheetForm, SideBySide, Wrapping } from '../SheetForm';
import { tell } from '../tell';
import { TimeField } from './pickers';
import { type Changes, changedRule, mistakeInRule, WORK_DAY_OPTIONS, workDaysOf } from './rules';

interface RuleTabProps {
  group: AttendanceGroup;
  stored: AttendanceRule;
  changes: Changes<AttendanceRule>;
  disabled: boolean;
  onChange(changes: Changes<AttendanceRule>): void;
  onClose(): void;
}

export function RuleTab(props: RuleTabProps) {
  const { group, stored, changes, disabled, onChange, onClose } = props;
  const rule = changedRule(stored, changes);
  const hasFixedHours = group.clockType === ShiftType.FIXED;
  const saving = useAction(
    async () => {
      // What the person left alone is sent as a colleague may have changed it meanwhile.
      const newest = await attendanceApi.getAdminRule(group.id);
      await attendanceApi.saveAdminRule({ ...changedRule(newest, changes), groupId: group.id });
    },
    {
      disabled,
      failure: '保存考勤规则失败',
      onDone() {
        onClose();
        tell('考勤规则已保存');
      },
    },
  );
  const save = () => {
    const mistake = mistakeInRule(rule, hasFixedHours);
    if (mistake) tell(mistake);
    else void saving.run();
  };

  const field = <Name extends keyof AttendanceRule>(name: Name) => ({
    value: rule[name],
    onChange: (value: AttendanceRule[Name]) => onChange({ [name]: value }),
  });
  const minutes = (name: string) => ({
    label: `${name}（分钟）`,
    accessibilityLabel: name,
    editable: !disabled,
    onEnter: save,
  });
  const lunch = { placeholder: '不扣除午休', disabled };

  return (
    <SheetForm
      cancelLabel="取消考勤规则"
      saveTitle="保存考勤规则"
      isSaving={saving.isBusy}
      disabled={disabled}
      onCancel={onClose}
      onSave={save}
    >
      <Labelled label="工作日">
        <Wrapping>
          {WORK_DAY_OPTIONS.map(({ value, label }) => (
            <Checkbox
              key={value}
              label={label}
              checked={workDaysOf(rule).includes(value)}
              disabled={disabled}
              onChange={isOn => onChange({ ticks: { ...changes.ticks, [value]: isOn } })}
            />
          ))}
        </Wrapping>
      </Labelled>
      {hasFixedHours && (
        <>
          <SideBySide>
            <TimeField label="上班时间" disabled={disabled} {...field('checkInTime')} />
            <TimeField label="下班时间" disabled={disabled} {...field('checkOutTime')} />
          </SideBySide>
          <SideBySide>
            <NumberField {...minutes('弹性晚到')} {...field('flexibleStartMinutes')} />
            <NumberField {...minutes('弹性早走')} {...field('flexibleEndMinutes')} />
          </SideBySide>
        </>
      )}
      <SideBySide>
        <TimeField label="午休开始" {...lunch} {...field('restStartTime')} />
        <TimeField label="午休结束" {...lunch} {...field('restEndTime')} />
      </SideBySide>
      <SideBySide>
        <NumberField {...minutes('应工作时长')} {...field('requiredWorkMinutes')} />
        <TimeField label="加班起算时间" disabled={disabled} {...field('overtimeStartTime')} />
      </SideBySide>
      <FlagRow label="跨天班次" disabled={disabled} {...field('isNextDay')} />
      <Textarea
        label="说明"
        accessibilityLabel="规则说明"
        value={rule.description ?? ''}
        editable={!disabled}
        onChangeText={field('description').onChange}
      />
    </SheetForm>
  );
}

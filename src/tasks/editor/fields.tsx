/** The editor's fields that open a picker. */
import { useState } from 'react';
import { useToday } from '../../core/device/today';
import { localTime } from '../../core/time/calendar';
import { TaskUserPickerModal } from '../../people/TaskUserPickerModal';
import { AppText, ChipRow, Labelled, SelectField } from '../../ui';
import type { TaskUser } from '../task';
import { buildDuePresets, formatDueLabel } from '../taskTimes';
import { TimeDialog } from './TimeDialog';

interface PeopleFieldProps {
  mode: keyof typeof PEOPLE_FIELDS;
  value: readonly TaskUser[];
  candidates: readonly TaskUser[];
  onChange(people: readonly TaskUser[]): void;
}

const PEOPLE_FIELDS = {
  single: { label: '指派给', action: '选择负责人', title: '指派给' },
  multiple: { label: '关注人', action: '选择关注人', title: undefined },
};

export function PeopleField({ mode, value, candidates, onChange }: PeopleFieldProps) {
  const [isOpen, setIsOpen] = useState(false);
  const { label, action, title } = PEOPLE_FIELDS[mode];
  // As the user knows them: "我", or by a remark.
  const names = value.map(one => (candidates.find(it => it.userId === one.userId) ?? one).name);
  return (
    <Labelled label={label}>
      <SelectField
        accessibilityLabel={action}
        value={names.join('、')}
        placeholder="未选择"
        onPress={() => setIsOpen(true)}
      />
      <TaskUserPickerModal
        visible={isOpen}
        mode={mode}
        title={title}
        selected={value}
        sourceCandidates={candidates}
        onConfirm={people => {
          onChange(people);
          setIsOpen(false);
        }}
        onClose={() => setIsOpen(false)}
      />
    </Labelled>
  );
}

interface TimeFieldProps {
  label: '截止时间' | '提醒时间';
  value: string;
  /** Called in place of opening the picker. */
  refuse?(): void;
  onChange(time: string): void;
}

export function TimeField({ label, value, refuse, onChange }: TimeFieldProps) {
  const [isOpen, setIsOpen] = useState(false);
  const action = { 截止时间: '选择截止时间', 提醒时间: '选择提醒时间' }[label];
  return (
    <Labelled label={label}>
      <SelectField
        accessibilityLabel={action}
        value={value}
        placeholder={`请${action}`}
        onPress={refuse ?? (() => setIsOpen(true))}
      />
      {isOpen && (
        <TimeDialog
          title={action}
          value={value}
          onPick={onChange}
          onClose={() => setIsOpen(false)}
        />
      )}
    </Labelled>
  );
}

export function DuePresets({ value, onChange }: Pick<TimeFieldProps, 'value' | 'onChange'>) {
  const presets = buildDuePresets(localTime(useToday()));
  return (
    <Labelled label="截止时间">
      <ChipRow value={value} options={presets} onChange={onChange} />
      {!presets.some(preset => preset.value === value) && (
        <AppText variant="footnote" tone="tertiary">
          当前截止时间：{formatDueLabel(value)}
        </AppText>
      )}
    </Labelled>
  );
}

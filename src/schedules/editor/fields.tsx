/** The editor's fields that open a picker. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useOwnUsername } from '../../auth/ownUser';
import { findFriend } from '../../im/people/friendStore';
import { type Person, personOfFriend, useMembersOf, useSelfAndFriends } from '../../people/person';
import { TaskUserPickerModal } from '../../people/TaskUserPickerModal';
import { useFreshFriends } from '../../people/useFreshFriends';
import { Labelled, SelectField } from '../../ui';
import { DateTimePicker } from '../../ui/pickers/DateTimePicker';
import { spacing } from '../../ui/theme/theme';
import type { ScheduleAttendee } from '../schedule';
import type { Span } from './scheduleForm';

const TIME_FIELDS = {
  startDate: { title: '开始日期', mode: 'date', testID: 'start-date-picker' },
  startTime: { title: '开始时间', mode: 'time', testID: 'start-time-picker' },
  endDate: { title: '结束日期', mode: 'date', testID: 'end-date-picker' },
  endTime: { title: '结束时间', mode: 'time', testID: 'end-time-picker' },
} as const;

interface SpanFieldsProps {
  span: Span;
  allDay: boolean;
  onChange(field: keyof Span, value: string): void;
}

export function SpanFields({ span, allDay, onChange }: SpanFieldsProps) {
  const [open, setOpen] = useState<keyof Span>();
  const draw = (field: keyof Span) => {
    const { title, mode } = TIME_FIELDS[field];
    return (
      <SelectField
        accessibilityLabel={title}
        value={span[field]}
        disabled={allDay && mode === 'time'}
        style={styles[mode]}
        onPress={() => setOpen(field)}
      />
    );
  };
  return (
    <Labelled label="时间">
      <View style={styles.row}>
        {draw('startDate')}
        {draw('startTime')}
      </View>
      <View style={styles.row}>
        {draw('endDate')}
        {draw('endTime')}
      </View>
      {open && (
        <DateTimePicker
          {...TIME_FIELDS[open]}
          value={span[open]}
          onChange={value => onChange(open, value)}
          onClose={() => setOpen(undefined)}
        />
      )}
    </Labelled>
  );
}

interface AttendeeFieldProps {
  ids: readonly string[];
  /** Give their names to those who are no friends of the user. */
  invited: readonly ScheduleAttendee[];
  /** Where it is planned: the assistant proposes all who have written there. */
  conversationId?: string;
  onChange(ids: string[]): void;
}

export function AttendeeField({ ids, invited, conversationId, onChange }: AttendeeFieldProps) {
  const [isOpen, setIsOpen] = useState(false);
  const candidates = useSelfAndFriends(useOwnUsername());
  const members = useMembersOf(conversationId);
  useFreshFriends();
  const personOf = (id: string): Person => {
    const friend = findFriend(id);
    if (friend) return personOfFriend(friend);
    const { userName } = invited.find(({ userId }) => userId === id) ?? {};
    return members.find(({ userId }) => userId === id) ?? { userId: id, name: userName || id };
  };
  return (
    <Labelled label="参与人">
      <SelectField
        accessibilityLabel="选择参与人"
        value={ids.length > 0 ? `已选 ${ids.length} 人` : ''}
        placeholder="选择参与人"
        onPress={() => setIsOpen(true)}
      />
      <TaskUserPickerModal
        visible={isOpen}
        title="选择参与人"
        mode="multiple"
        selected={ids.map(personOf)}
        sourceCandidates={candidates}
        onConfirm={people => {
          onChange(people.map(({ userId }) => userId));
          setIsOpen(false);
        }}
        onClose={() => setIsOpen(false)}
      />
    </Labelled>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.space2 },
  date: { flex: 3 },
  time: { flex: 2 },
});

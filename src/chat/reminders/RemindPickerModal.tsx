import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { HOUR } from '../../core/time/durations';
import {
  AppText,
  type AppTheme,
  BottomSheet,
  Button,
  Input,
  ListRow,
  useThemedStyles,
} from '../../ui';
import {
  formatCustomReminderDate,
  formatCustomReminderTime,
  getReminderPresets,
  NOT_IN_FUTURE,
  parseCustomReminderTime,
} from './reminderTimes';

/** A time of the user's own, as far as it has been typed. */
export interface CustomEntry {
  date: string;
  time: string;
  error: string;
}

interface Props {
  visible: boolean;
  /** For an owner that takes the picker away between two uses. */
  lastEntry?: CustomEntry;
  onEntryChange?(entry: CustomEntry): void;
  /** In epoch milliseconds. The picker stays until its owner hides it. */
  onSelect(remindAt: number): void;
  onCancel(): void;
}

export function RemindPickerModal({
  visible,
  lastEntry,
  onEntryChange,
  onSelect,
  onCancel,
}: Props) {
  const styles = useThemedStyles(createStyles);
  const [entry, setEntry] = useState(lastEntry);
  const change = (changed: CustomEntry) => {
    setEntry(changed);
    onEntryChange?.(changed);
  };
  // From the moment of the tap: the sheet may have stood open for long.
  const choosePreset = (place: number) => {
    const preset = getReminderPresets()[place];
    if (preset) onSelect(preset.timestamp);
  };
  const submit = (typed: CustomEntry) => {
    const moment = parseCustomReminderTime(typed.date, typed.time);
    if (moment === null) return change({ ...typed, error: '请输入正确的日期和时间' });
    if (moment <= Date.now()) return change({ ...typed, error: NOT_IN_FUTURE });
    change({ ...typed, error: '' });
    onSelect(moment);
  };

  return (
    <BottomSheet visible={visible} title="设置提醒时间" onClose={onCancel}>
      <ScrollView keyboardShouldPersistTaps="handled">
        {getReminderPresets().map(({ label }, place) => (
          <ListRow
            key={label}
            title={label}
            showChevron={false}
            onPress={() => choosePreset(place)}
          />
        ))}
        <ListRow
          title="自定义时间"
          showChevron={!entry}
          onPress={() => change(entry ?? inAnHour())}
        />
        <View style={styles.panel}>
          {entry && (
            <>
              <View style={styles.fields}>
                <Input
                  accessibilityLabel="提醒日期"
                  placeholder="YYYY-MM-DD"
                  maxLength={10}
                  keyboardType="numbers-and-punctuation"
                  value={entry.date}
                  onChangeText={date => change({ ...entry, date })}
                  onEnter={() => submit(entry)}
                  containerStyle={styles.date}
                />
                <Input
                  accessibilityLabel="提醒时间"
                  placeholder="HH:mm"
                  maxLength={5}
                  keyboardType="numbers-and-punctuation"
                  value={entry.time}
                  onChangeText={time => change({ ...entry, time })}
                  onSubmitEditing={() => submit(entry)}
                  containerStyle={styles.time}
                />
              </View>
              {entry.error !== '' && (
                <AppText variant="footnote" tone="danger" role="alert">
                  {entry.error}
                </AppText>
              )}
              <Button title="确定" onPress={() => submit(entry)} />
            </>
          )}
          <Button title="取消" type="secondary" onPress={onCancel} />
        </View>
      </ScrollView>
    </BottomSheet>
  );
}

function inAnHour(): CustomEntry {
  const moment = Date.now() + HOUR;
  return {
    date: formatCustomReminderDate(moment),
    time: formatCustomReminderTime(moment),
    error: '',
  };
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    panel: { gap: spacing.space2, padding: spacing.space4, paddingTop: spacing.space2 },
    fields: { flexDirection: 'row', gap: spacing.space2 },
    date: { flex: 3 },
    time: { flex: 2 },
  });

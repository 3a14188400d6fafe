import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toDateKeyFromDate } from '../../core/time/calendar';
import { Labelled, RadioCard, SelectField } from '../../ui';
import { DateTimePicker } from '../../ui/pickers/DateTimePicker';
import { spacing } from '../../ui/theme/theme';
import type { MeetProfile } from './meetProfile';

const GENDERS = { male: '男', female: '女' };

interface Props {
  labels: Record<keyof MeetProfile, string>;
  value: MeetProfile;
  onChange(value: MeetProfile): void;
}

export function ProfileFields({ labels, value, onChange }: Props) {
  const [isPicking, setIsPicking] = useState(false);
  return (
    <View>
      <Labelled label={labels.gender}>
        <View role="radiogroup" aria-label={labels.gender} style={styles.row}>
          {Object.entries(GENDERS).map(([gender, label]) => (
            <View key={gender} style={styles.half}>
              <RadioCard
                label={label}
                checked={gender === value.gender}
                onPress={() => onChange({ ...value, gender })}
              />
            </View>
          ))}
        </View>
      </Labelled>
      <Labelled label={labels.birthday}>
        <SelectField
          accessibilityLabel={labels.birthday}
          placeholder="点击选择出生日期"
          value={value.birthday}
          onPress={() => setIsPicking(true)}
        />
      </Labelled>
      {isPicking && (
        <DateTimePicker
          testID="birthday-picker"
          title={labels.birthday}
          doneLabel="完成选择日期"
          mode="date"
          earliest="1900-01-01"
          latest={toDateKeyFromDate(Date.now())}
          value={value.birthday || '2000-01-01'}
          onChange={birthday => onChange({ ...value, birthday })}
          onClose={() => setIsPicking(false)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.space3 },
  half: { flex: 1 },
});

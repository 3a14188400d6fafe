import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, ChipRow, Input, Labelled, useThemedStyles } from '../../ui';
import { chosen } from '../../ui/accessibility';
import { type RecurrenceRule, WEEKDAYS, type Weekday, weekdayOf } from '../recurrence/rule';
import {
  DAILY,
  endModeOf,
  monthlyDays,
  monthlyModeOf,
  toggleWeekday,
  withEnd,
  withFrequency,
} from './ruleChoices';

interface Props {
  /** Without one it shows a daily rule. */
  value: RecurrenceRule | null;
  startDate: string;
  onChange(rule: RecurrenceRule): void;
}

const FREQUENCIES = [
  { value: 'DAILY', label: '每天' },
  { value: 'WEEKLY', label: '每周' },
  { value: 'MONTHLY', label: '每月' },
  { value: 'WORKDAY', label: '工作日' },
] as const;
const ENDS = [
  { value: 'never', label: '永不结束' },
  { value: 'count', label: '重复次数' },
  { value: 'until', label: '结束日期' },
] as const;
const WEEKDAY_LABELS = { MO: '一', TU: '二', WE: '三', TH: '四', FR: '五', SA: '六', SU: '日' };
const USUAL_COUNT = 10;

export function RecurrenceRulePicker({ value, startDate, onChange }: Props) {
  const rule = value ?? DAILY;
  // What stands in the field may be no count: nothing, or 0.
  const [typed, setTyped] = useState<string>();
  const countText = typed ?? String(rule.count ?? USUAL_COUNT);
  const endMode = endModeOf(rule);
  // A weekly rule that names no day falls on that of its start.
  const { byWeekday = [weekdayOf(startDate)] } = rule;

  const changeCount = (text: string) => {
    const digits = text.replace(/\D/g, '').slice(0, 3);
    setTyped(digits);
    if (Number(digits) > 0) onChange({ ...rule, count: Number(digits) });
  };

  return (
    <View>
      <Labelled label="重复频率">
        <ChipRow
          value={rule.frequency}
          options={FREQUENCIES}
          onChange={frequency => onChange(withFrequency(rule, frequency, startDate))}
        />
      </Labelled>
      {rule.frequency === 'WEEKLY' && (
        <Labelled label="重复日期">
          <Weekdays
            days={byWeekday}
            onToggle={day => onChange(toggleWeekday({ ...rule, byWeekday }, day))}
          />
        </Labelled>
      )}
      {rule.frequency === 'MONTHLY' && (
        <Labelled label="每月按">
          <ChipRow
            value={monthlyModeOf(rule)}
            options={monthlyOptions(rule, startDate)}
            onChange={mode => onChange(withFrequency(rule, 'MONTHLY', startDate, mode))}
          />
        </Labelled>
      )}
      <Labelled label="结束条件">
        <ChipRow
          value={endMode}
          options={ENDS}
          onChange={mode => {
            const count = Number(countText) || USUAL_COUNT;
            setTyped(String(count));
            onChange(withEnd(rule, mode, startDate, count));
          }}
        />
      </Labelled>
      {endMode === 'count' && (
        <Input
          accessibilityLabel="重复次数"
          placeholder="输入次数"
          inputMode="numeric"
          value={countText}
          onChangeText={changeCount}
        />
      )}
      {endMode === 'until' && (
        <Input accessibilityLabel="结束日期" editable={false} value={rule.until?.slice(0, 10)} />
      )}
    </View>
  );
}

/** The highlighted one says what the rule holds, the other what it would become. */
function monthlyOptions(rule: RecurrenceRule, startDate: string) {
  const daysBy = (mode: 'byMonthDay' | 'byWeekday') =>
    monthlyModeOf(rule) === mode && rule[mode] ? rule : monthlyDays(mode, startDate);
  const { byMonthDay = [] } = daysBy('byMonthDay');
  const { bySetPos = [], byWeekday = [] } = daysBy('byWeekday');
  const weekdays = byWeekday.map(day => WEEKDAY_LABELS[day]).join('、');
  return [
    { value: 'byMonthDay', label: `${ordinals(byMonthDay)} 日` },
    { value: 'byWeekday', label: `${ordinals(bySetPos)} 个星期${weekdays}` },
  ] as const;
}

/** Other clients also count from the end of the month. */
const ordinals = (numbers: readonly number[]) =>
  `${numbers.every(number => number < 0) ? '倒数第' : '第'} ${numbers.map(Math.abs).join('、')}`;

function Weekdays(props: { days: readonly Weekday[]; onToggle(day: Weekday): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.week}>
      {WEEKDAYS.map(day => {
        const isOn = props.days.includes(day);
        return (
          <Pressable
            key={day}
            accessibilityRole="button"
            {...chosen(isOn)}
            onPress={() => props.onToggle(day)}
            style={[styles.day, isOn && styles.dayOn]}
          >
            <AppText variant="subhead" tone={isOn ? 'inverse' : 'primary'}>
              {WEEKDAY_LABELS[day]}
            </AppText>
          </Pressable>
        );
      })}
    </View>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    week: { flexDirection: 'row', justifyContent: 'space-between' },
    day: {
      width: 44,
      // Seven of them are wider than the narrowest phones.
      flexShrink: 1,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.full,
    },
    dayOn: { borderColor: colors.action.accent, backgroundColor: colors.action.accent },
  });

import { StyleSheet, View } from 'react-native';
import { AppText, SettingsSection } from '../../ui';
import { spacing } from '../../ui/theme/theme';
import type { AttendanceStatistics } from './calendarDays';

interface Figure {
  label: string;
  name: keyof AttendanceStatistics;
  unit: string;
  /** Stands out as soon as there is one. */
  isFault?: boolean;
}

const FIGURES: Figure[] = [
  { label: '应出勤', name: 'workDays', unit: '天' },
  { label: '实际出勤', name: 'actualDays', unit: '天' },
  { label: '正常工时', name: 'normalHours', unit: 'h' },
  { label: '加班工时', name: 'overtimeHours', unit: 'h' },
  { label: '迟到', name: 'lateTimes', unit: '次', isFault: true },
  { label: '早退', name: 'earlyLeaveTimes', unit: '次', isFault: true },
  { label: '旷工', name: 'absentDays', unit: '天', isFault: true },
  { label: '请假', name: 'leaveDays', unit: '天' },
];

export function MonthSummary({ summary }: { summary: AttendanceStatistics }) {
  return (
    <SettingsSection title="月度统计">
      <View style={styles.figures}>
        {FIGURES.map(({ label, name, unit, isFault }) => {
          const standsOut = isFault && summary[name] > 0;
          return (
            <View key={name} accessible style={styles.figure}>
              <AppText variant="caption" tone="tertiary">
                {label}
              </AppText>
              <AppText
                variant="bodyMedium"
                tone={standsOut ? 'danger' : 'primary'}
                style={standsOut && styles.bold}
              >
                {summary[name] + unit}
              </AppText>
            </View>
          );
        })}
      </View>
    </SettingsSection>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', paddingVertical: spacing.space2 },
  figure: { width: '25%', alignItems: 'center', gap: 2, paddingVertical: spacing.space2 },
  bold: { fontWeight: '700' },
});

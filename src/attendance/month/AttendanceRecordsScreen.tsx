import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useToday } from '../../core/device/today';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { type Month, monthOf, shiftMonth } from '../../core/time/calendar';
import {
  AppText,
  type AppTheme,
  GroupedScreen,
  IconButton,
  LoadFailure,
  SettingsSection,
  useThemedStyles,
} from '../../ui';
import { subheading } from '../../ui/accessibility';
import { useAttendanceStore } from '../clock/attendanceStore';
import { resolveMonthlySummary } from './calendarDays';
import { DayRecords } from './DayRecords';
import { MonthGrid } from './MonthGrid';
import { MonthSummary } from './MonthSummary';
import { monthQuery } from './queries';

const MONTH_NAMES = '一月 二月 三月 四月 五月 六月 七月 八月 九月 十月 十一月 十二月'.split(' ');

export function AttendanceRecordsScreen() {
  const styles = useThemedStyles(createStyles);
  const today = useToday(useAttendanceStore(({ overview }) => overview?.timezone));
  const [choice, setChoice] = useState<Month & { selected?: string; madeOn: string }>();
  // A screen that was left open overnight moves on to the new day.
  const { year, month, selected } =
    choice?.madeOn === today ? choice : { ...monthOf(today), selected: today };
  const query = useQuery({ ...monthQuery({ year, month }), placeholderData: former => former });
  useRefetchOnFocus(query);
  const { days = [], statistics } = query.data ?? {};
  const summary = resolveMonthlySummary(statistics, days, year, month);
  const step = (months: number) => () =>
    setChoice({ ...shiftMonth(year, month, months), madeOn: today });

  return (
    <GroupedScreen safeArea={false}>
      <View style={styles.bar}>
        <IconButton icon="chevron-left" accessibilityLabel="上个月" onPress={step(-1)} />
        <AppText variant="headline" {...subheading}>
          {`${year}年 ${MONTH_NAMES[month - 1]}`}
        </AppText>
        <IconButton icon="chevron-right" accessibilityLabel="下个月" onPress={step(1)} />
      </View>
      <ScrollView contentContainerStyle={styles.content}>
        <SettingsSection>
          <MonthGrid
            year={year}
            month={month}
            days={days}
            isLoading={query.isPending || query.isPlaceholderData}
            today={today}
            selected={selected}
            onSelect={date => setChoice({ year, month, selected: date, madeOn: today })}
          />
          {query.isLoadingError && <LoadFailure onRetry={() => void query.refetch()} />}
        </SettingsSection>
        {summary && <MonthSummary summary={summary} />}
        {selected && <DayRecords date={selected} />}
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space1,
    },
    content: {
      gap: spacing.space1,
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space10,
    },
  });

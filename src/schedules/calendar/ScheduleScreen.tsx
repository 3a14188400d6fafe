import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { useToday } from '../../core/device/today';
import { type Month, monthOf, shiftMonth } from '../../core/time/calendar';
import {
  AppText,
  type AppTheme,
  BackButton,
  Button,
  MonthBar,
  MonthCalendar,
  Screen,
  ScreenHeader,
  SectionHeader,
  SegmentedControl,
  TextButton,
  useThemedStyles,
} from '../../ui';
import { usePull } from '../../ui/lists/usePull';
import { getInstanceTzDate, type ScheduleInstance } from '../recurrence/instances';
import { ScheduleInstanceRow } from '../ScheduleInstanceRow';
import { ScheduleCreateSheet } from './ScheduleCreateSheet';
import { useMonth } from './useMonth';

const VIEWS = [
  { value: 'month', label: '月历' },
  { value: 'list', label: '列表' },
] as const;

export function ScheduleScreen() {
  const styles = useThemedStyles(createStyles);
  const navigation = useNavigation();
  const [view, setView] = useState<'month' | 'list'>('month');
  // Until the person chooses another day, that is today, also after midnight.
  const today = useToday();
  const [selectedDate = today, setSelectedDate] = useState<string>();
  const [shown = monthOf(today), setShown] = useState<Month>();
  const [isCreating, setIsCreating] = useState(false);
  const month = useMonth(shown);
  // The selected day stays when the calendar turns to another month.
  const monthOfDay = useMonth(monthOf(selectedDate));

  const bar = {
    ...shown,
    onPrevMonth: () => setShown(shiftMonth(shown.year, shown.month, -1)),
    onNextMonth: () => setShown(shiftMonth(shown.year, shown.month, 1)),
    onToday() {
      setShown(undefined);
      setSelectedDate(undefined);
    },
  };
  const openInstance = (instance: ScheduleInstance) =>
    navigation.navigate('ScheduleDetail', {
      eventId: instance.event.id,
      instanceDate: getInstanceTzDate(instance),
    });

  const isMonth = view === 'month';
  const { query } = isMonth && month.query.data ? monthOfDay : month;
  const pull = usePull(query);
  const days = isMonth ? monthOfDay.lasting : month.beginning;
  const dates = isMonth ? [selectedDate] : [...days.keys()];
  const sections = dates.map(date => ({ key: date, data: days.get(date) ?? [] }));
  const isFilled = sections.some(({ data }) => data.length > 0);
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="日程"
        left={<BackButton />}
        right={<TextButton title="新建" onPress={() => setIsCreating(true)} />}
      />
      <View style={styles.views}>
        <SegmentedControl value={view} options={VIEWS} onChange={setView} />
      </View>
      {!isMonth && <MonthBar {...bar} />}
      <SectionList
        key={view}
        sections={sections}
        keyExtractor={({ event, instanceDate }) => `${event.id}-${instanceDate}`}
        renderItem={({ item, section }) => (
          <ScheduleInstanceRow
            event={item.event}
            date={section.key}
            onPress={() => openInstance(item)}
          />
        )}
        renderSectionHeader={({ section }) => (
          <View style={styles.day}>
            <SectionHeader title={section.key.replaceAll('-', '/')} />
          </View>
        )}
        initialNumToRender={isMonth ? 10 : 30}
        contentContainerStyle={styles.list}
        {...pull}
        ListHeaderComponent={
          isMonth ? (
            <MonthCalendar
              {...bar}
              selectedDate={selectedDate}
              markedDates={new Set(month.lasting.keys())}
              onSelectDate={setSelectedDate}
            />
          ) : undefined
        }
        ListFooterComponent={
          isFilled && (query.data || query.isFetching) ? undefined : (
            <Nothing query={query} text={isMonth ? '当天没有日程' : '本月没有日程'} />
          )
        }
      />
      <ScheduleCreateSheet
        visible={isCreating}
        onClose={() => setIsCreating(false)}
        onCreateSchedule={() => navigation.navigate('ScheduleEdit', { eventType: 'schedule' })}
        onCreateMeeting={() => navigation.navigate('ScheduleEdit', { eventType: 'meeting' })}
      />
    </Screen>
  );
}

/** A month that has not come is not a free one. */
function Nothing({ query, text }: { query: ReturnType<typeof useMonth>['query']; text: string }) {
  const styles = useThemedStyles(createStyles);
  const hasFailed = !query.data && !query.isFetching;
  const withoutData = hasFailed ? '日程加载失败' : '加载中...';
  return (
    <View style={styles.nothing}>
      <AppText variant="callout" tone="tertiary">
        {query.data ? text : withoutData}
      </AppText>
      {hasFailed && (
        <Button type="secondary" size="small" title="重试" onPress={() => query.refetch()} />
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    views: { paddingHorizontal: spacing.space4 },
    list: { paddingBottom: spacing.space8 },
    day: { paddingHorizontal: spacing.space4, backgroundColor: colors.background.grouped },
    nothing: { alignItems: 'center', gap: spacing.space3, padding: spacing.space10 },
  });

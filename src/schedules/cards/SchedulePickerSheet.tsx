import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { DAY } from '../../core/time/durations';
import { BottomSheet, Empty, QueryView } from '../../ui';
import { dateOf } from '../recurrence/move';
import { presentOccurrence } from '../recurrence/occurrence';
import { ScheduleInstanceRow } from '../ScheduleInstanceRow';
import type { ScheduleEvent } from '../schedule';
import { useScheduleList } from '../scheduleQueries';
import { byStart, shownDateOf, toOffsetISO } from '../times';

interface Props {
  visible: boolean;
  onClose(): void;
  /** The sheet does not close by itself. */
  onPick(event: ScheduleEvent): void;
}

const AHEAD = 90 * DAY;

/** What lies ahead, each series once, with its coming date. */
export function SchedulePickerSheet({ visible, onClose, onPick }: Props) {
  const [now] = useState(Date.now);
  const query = useScheduleList(toOffsetISO(now), toOffsetISO(now + AHEAD), visible);
  const all = query.data ?? [];
  const events = all
    .filter(({ status }) => status === 'active')
    .map(event =>
      presentOccurrence(event, now, date =>
        all.some(it => it.parentEventId === event.id && (it.exceptionDate || dateOf(it)) === date),
      ),
    )
    .sort(byStart);
  return (
    <BottomSheet visible={visible} title="选择已有日程" onClose={onClose}>
      <ScrollView style={styles.list} contentContainerStyle={styles.content}>
        <QueryView query={query}>
          {() => events.length === 0 && <Empty title="暂无日程" />}
        </QueryView>
        {events.map(event => (
          <ScheduleInstanceRow
            key={event.id}
            event={event}
            day={event.isRecurring ? '重复' : dayOf(event)}
            onPress={() => onPick(event)}
          />
        ))}
      </ScrollView>
    </BottomSheet>
  );
}

function dayOf(event: ScheduleEvent): string {
  const [, month, day] = shownDateOf(event).split('-');
  return `${Number(month)}月${Number(day)}日`;
}

const styles = StyleSheet.create({
  // It opens at its final height.
  list: { height: 364 },
  content: { flexGrow: 1 },
});

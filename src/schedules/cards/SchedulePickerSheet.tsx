import { ScrollView, StyleSheet } from 'react-native';
import { BottomSheet, Empty, QueryView } from '../../ui';
import { ScheduleInstanceRow } from '../ScheduleInstanceRow';
import type { ScheduleEvent } from '../schedule';
import { byStart, shownDateOf } from '../times';
import { useAhead } from '../useAhead';

interface Props {
  visible: boolean;
  onClose(): void;
  /** The sheet does not close by itself. */
  onPick(event: ScheduleEvent): void;
}

/** What lies ahead, each series once, with its coming date. */
export function SchedulePickerSheet({ visible, onClose, onPick }: Props) {
  const { query, presentOf } = useAhead(visible);
  const active = query.data?.filter(({ status }) => status === 'active') ?? [];
  const events = active.map(presentOf).sort(byStart);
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

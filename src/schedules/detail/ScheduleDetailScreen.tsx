import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useOwnUsername } from '../../auth/ownUser';
import { isRefusal } from '../../core/errors';
import { scheduleCardTimeText } from '../../core/messages/scheduleCardText';
import type { ScreenProps } from '../../core/navigation/routes';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { useSelfAndFriends } from '../../people/person';
import {
  AppText,
  type AppTheme,
  Avatar,
  Empty,
  GroupedScreen,
  ListRow,
  RowSection,
  SettingsSection,
  Tag,
  useAction,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { EventFallback } from '../EventFallback';
import { takesPlaceOn } from '../recurrence/instances';
import { occurrenceOn } from '../recurrence/occurrence';
import { KindTag } from '../ScheduleInstanceRow';
import type { ScheduleAttendee, ScheduleEvent } from '../schedule';
import { useScheduleDetail } from '../scheduleQueries';
import { shownDateOf, shownZone } from '../times';
import { useAhead } from '../useAhead';
import { OrganizerActions } from './OrganizerActions';
import { ResponseBar } from './ResponseBar';
import { loadTranscript } from './transcript';

const RESPONSE_LABELS = {
  accepted: '已接受',
  tentative: '待定',
  declined: '已拒绝',
  needsAction: '待应答',
};

export function ScheduleDetailScreen({ eventId, instanceDate }: ScreenProps<'ScheduleDetail'>) {
  const styles = useThemedStyles(createStyles);
  const ownId = useOwnUsername();
  const query = useScheduleDetail(eventId ?? null);
  // Whoever was taken off a meeting is not asked for an answer any more.
  const event = isRefusal(query.error) ? undefined : query.data;
  const isWhole = event?.isRecurring === true && !instanceDate;
  const { comingOf, query: calendar } = useAhead(isWhole);
  useRefetchOnFocus(query, calendar);
  const isActive = event?.status === 'active';
  // A copy from before may be older than the calendar that led here.
  const isFresh = query.isFetchedAfterMount && query.isSuccess;
  const isListed = !instanceDate || !event?.isRecurring || takesPlaceOn(event, instanceDate);
  if (isActive && isFresh && !isListed) {
    return (
      <GroupedScreen safeArea={false}>
        <Empty title="这一天没有该日程" description="它可能已改期或取消" />
      </GroupedScreen>
    );
  }
  return (
    <GroupedScreen safeArea={false}>
      {event ? (
        <ScrollView contentContainerStyle={styles.page}>
          <Facts event={isWhole ? comingOf(event) : occurrenceOn(event, instanceDate)} />
          {event.attendees.length > 0 && <Attendees attendees={event.attendees} />}
          {event.sourceMessageIds.length > 0 && <Source messageIds={event.sourceMessageIds} />}
          {isActive && event.organizerId === ownId && (
            <OrganizerActions event={event} instanceDate={instanceDate} />
          )}
        </ScrollView>
      ) : (
        <EventFallback query={query} />
      )}
      {isActive && <ResponseBar event={event} />}
    </GroupedScreen>
  );
}

/** In the words of the event's card. */
export function formatEventRange(event: ScheduleEvent): string {
  const year = shownDateOf(event).slice(0, 4);
  const range = scheduleCardTimeText({ ...event, timezone: shownZone(event) });
  return year === String(new Date().getFullYear()) ? range : `${year}年${range}`;
}

function Facts({ event }: { event: ScheduleEvent }) {
  const styles = useThemedStyles(createStyles);
  const facts = Object.entries({
    时间: formatEventRange(event),
    地点: event.location,
    组织者: event.organizerName || event.organizerId,
    描述: event.description,
  }).filter(([, value]) => value);
  return (
    <SettingsSection>
      <View style={styles.card}>
        <View style={styles.heading}>
          <AppText variant="title2" selectable style={styles.title}>
            {event.title}
          </AppText>
          <KindTag kind={event.eventType} />
          {event.status === 'cancelled' && <Tag text="已取消" tone="danger" />}
        </View>
        {facts.map(([label, value]) => (
          <View key={label} style={styles.fact}>
            <AppText variant="callout" tone="tertiary" style={styles.label}>
              {label}
            </AppText>
            <AppText variant="callout" selectable style={styles.value}>
              {value}
            </AppText>
          </View>
        ))}
      </View>
    </SettingsSection>
  );
}

function Attendees({ attendees }: { attendees: readonly ScheduleAttendee[] }) {
  const known = useSelfAndFriends(useOwnUsername());
  const pictures = new Map(known.map(({ userId, avatar }) => [userId, avatar]));
  return (
    <RowSection leadingWidth={32} title="参与人">
      {attendees.map(({ userId, userName, responseStatus }) => (
        <ListRow
          key={userId}
          title={userName || userId}
          leading={<Avatar source={{ uri: pictures.get(userId) }} name={userName} size={32} />}
          trailing={
            <AppText variant="subhead" tone="secondary">
              {RESPONSE_LABELS[responseStatus]}
            </AppText>
          }
        />
      ))}
    </RowSection>
  );
}

function Source({ messageIds }: { messageIds: readonly string[] }) {
  const navigation = useNavigation();
  const opening = useAction(() => loadTranscript(messageIds), {
    failure: '原消息加载失败',
    onDone: messages => navigation.navigate('MergeForwardDetail', { messages }),
  });
  return (
    <SettingsSection>
      <ListRow
        title="查看原消息"
        leading={<Icon name="message-text-outline" />}
        disabled={opening.isBusy}
        onPress={() => opening.run()}
      />
    </SettingsSection>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { gap: spacing.space4, padding: spacing.space4 },
    card: { gap: spacing.space3, padding: spacing.space4 },
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    title: { flexShrink: 1 },
    fact: { flexDirection: 'row', gap: spacing.space3 },
    label: { minWidth: 48 },
    value: { flex: 1 },
  });

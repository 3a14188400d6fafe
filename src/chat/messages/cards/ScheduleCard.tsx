/** A shared schedule, and a meeting, which is a schedule with other words. */
import { StyleSheet, View } from 'react-native';
import { useToday } from '../../../core/device/today';
import type { ScheduleCardExtra } from '../../../core/messages/cards';
import {
  scheduleCardAttendeeText,
  scheduleCardTimeText,
} from '../../../core/messages/scheduleCardText';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../../ui';
import { Icon, type IconName } from '../../../ui/icons/Icon';
import { CardFoot, CardPanel, CardTitle, DetailRow } from './CardPanel';

interface Props {
  card: ScheduleCardExtra;
}

export function ScheduleCard({ card }: Props) {
  const { colors } = useAppTheme();
  const { names, total } = scheduleCardAttendeeText(card.attendees);
  return (
    <EventCard
      kind={{ name: '日程', icon: 'calendar-blank-outline', color: colors.text.tertiary }}
      card={card}
      description={card.content}
      details={{
        组织人: card.organizerName,
        参与人: names && `${names} 共${total}人`,
        地点: card.location,
      }}
    />
  );
}

export function MeetingCard({ card }: Props) {
  const { colors } = useAppTheme();
  return (
    <EventCard
      kind={{ name: '会议', icon: 'video-outline', color: colors.action.accent }}
      card={card}
      details={{
        发起人: card.organizerName,
        参会人: scheduleCardAttendeeText(card.attendees).names,
        会议室: card.location,
      }}
    />
  );
}

interface EventCardProps extends Props {
  kind: { name: string; icon: IconName; color: string };
  description?: string;
  /** Values by their labels. */
  details: Record<string, string>;
}

function EventCard({ card, kind, description, details }: EventCardProps) {
  const styles = useThemedStyles(createStyles);
  // Its time says 今天 or 明天, also in a chat that is left open overnight.
  useToday(card.timezone);
  const rows = Object.entries(details).filter(([, value]) => value !== '');
  return (
    <CardPanel>
      <View style={styles.kind}>
        <Icon name={kind.icon} size={16} color={kind.color} />
        <AppText variant="footnote" style={{ color: kind.color }}>
          {kind.name}
        </AppText>
      </View>
      <View style={styles.texts}>
        <CardTitle>{card.title}</CardTitle>
        <AppText variant="subhead" tone="secondary">
          {scheduleCardTimeText(card) || `查看${kind.name}详情`}
        </AppText>
        {!!description && (
          <AppText variant="footnote" tone="tertiary">
            {description}
          </AppText>
        )}
      </View>
      {rows.length > 0 && (
        <CardFoot>
          {rows.map(([label, value]) => (
            <DetailRow key={label} label={label} value={value} />
          ))}
        </CardFoot>
      )}
    </CardPanel>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    kind: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1 },
    texts: { gap: spacing.space1 },
  });

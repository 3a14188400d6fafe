import { StyleSheet, View } from 'react-native';
import type { ReminderCardExtra } from '../../../core/messages/cards';
import { toDateAndTime } from '../../../core/time/calendar';
import { EmojiText } from '../../../media/emoji/EmojiText';
import { AppText, type AppTheme, Avatar, startOf, useThemedStyles } from '../../../ui';
import { Icon } from '../../../ui/icons/Icon';
import { palette } from '../../../ui/theme/colors';
import { CardPanel, CardTitle } from './CardPanel';

export function ReminderCard({ card }: { card: ReminderCardExtra }) {
  const styles = useThemedStyles(createStyles);
  const { sourceConversationName: name, sourceContent: content } = card;
  const text = card.sourceIsGroup ? `${card.sourceSenderName || name}: ${content}` : content;
  return (
    <CardPanel>
      <View style={styles.row}>
        <View style={styles.mark}>
          <Icon name="alarm" size={16} color={palette.white} />
        </View>
        <CardTitle>消息提醒</CardTitle>
      </View>
      <View style={styles.body}>
        <View style={styles.row}>
          <Avatar
            source={{ uri: card.sourceConversationAvatar }}
            name={name}
            size={24}
            isGroup={card.sourceIsGroup}
          />
          <AppText variant="subhead" tone="secondary" numberOfLines={1} style={styles.name}>
            {name}
          </AppText>
        </View>
        <AppText variant="headline" numberOfLines={3} style={styles.content}>
          <EmojiText text={startOf(text, 3)} size={20} />
        </AppText>
        <AppText variant="caption" tone="tertiary">
          {formatReminderTime(card.remindAt ?? Number.NaN)}
        </AppText>
      </View>
    </CardPanel>
  );
}

/** "2026-01-03 09:05" on the device's clock; nothing for what is no time. */
export function formatReminderTime(time: number): string {
  return Number.isNaN(new Date(time).getTime()) ? '' : toDateAndTime(time);
}

const REMINDER_GREEN = '#20B954';

const createStyles = ({ radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2, maxWidth: '100%' },
    mark: { padding: spacing.space1, borderRadius: radii.full, backgroundColor: REMINDER_GREEN },
    body: { alignItems: 'center', gap: spacing.space2, paddingVertical: spacing.space2 },
    name: { flexShrink: 1 },
    content: { maxWidth: '100%', textAlign: 'center' },
  });

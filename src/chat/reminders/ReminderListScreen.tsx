import { useQuery } from '@tanstack/react-query';
import { StyleSheet, View } from 'react-native';
import { withEmojiCharacters } from '../../core/messages/content';
import type { ScreenProps } from '../../core/navigation/routes';
import type { MessageReminder } from '../../storage/messages/reminderDAO';
import {
  AppText,
  type AppTheme,
  Divider,
  Empty,
  QueryList,
  Screen,
  TextButton,
  useAction,
  useThemedStyles,
} from '../../ui';
import { reminderService } from './reminderService';
import { formatCustomReminderDate, formatCustomReminderTime } from './reminderTimes';

export function ReminderListScreen({ conversationId }: ScreenProps<'ReminderList'>) {
  const reminders = useQuery({
    queryKey: ['reminders', conversationId],
    queryFn: () => reminderService.getConversationReminders(conversationId),
    // They come from the device: anew for each visit.
    gcTime: 0,
    staleTime: 0,
  });
  const cancel = useAction(
    (id: number) => reminderService.cancelReminder(id).then(() => reminders.refetch()),
    { failure: '取消失败，请重试', itemOf: id => id, takesRow: true },
  );
  return (
    <Screen safeArea={false}>
      <QueryList
        query={reminders}
        keyOf={({ id }) => String(id)}
        renderItem={reminder => (
          <Row reminder={reminder} onCancel={() => cancel.run(reminder.id)} />
        )}
        separator={<Divider />}
        empty={<Empty title="暂无提醒" description="长按一条消息，选择“提醒”" />}
      />
    </Screen>
  );
}

function Row({ reminder, onCancel }: { reminder: MessageReminder; onCancel(): void }) {
  const styles = useThemedStyles(createStyles);
  const { content, remindAt, status } = reminder;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <AppText numberOfLines={2}>{withEmojiCharacters(content)}</AppText>
        <AppText variant="footnote" tone="tertiary">
          {formatCustomReminderDate(remindAt)} {formatCustomReminderTime(remindAt)}
        </AppText>
      </View>
      {status === 'PENDING' ? (
        <TextButton title="取消" danger onPress={onCancel} />
      ) : (
        <AppText variant="subhead" tone="tertiary" style={styles.state}>
          {status === 'SENT' ? '已提醒' : '发送中'}
        </AppText>
      )}
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingVertical: spacing.space3,
      paddingLeft: spacing.space4,
      paddingRight: spacing.space2,
    },
    texts: { flex: 1, gap: spacing.space1 },
    state: { paddingHorizontal: spacing.space2 },
  });

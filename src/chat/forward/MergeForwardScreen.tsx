/** The messages of a merged record, to be read only. */
import { useMemo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { isOwnId } from '../../auth/ownUser';
import type { MergeForwardItem } from '../../core/messages/cards';
import type { ScreenProps } from '../../core/navigation/routes';
import { toClockTime } from '../../core/time/calendar';
import { AppText, type AppTheme, Avatar, Empty, Screen, useThemedStyles } from '../../ui';
import { BubbleFrame } from '../messages/bubble/BubbleFrame';
import { messageOfItem } from './mergeRecord';

export function MergeForwardScreen({ messages }: ScreenProps<'MergeForwardDetail'>) {
  const styles = useThemedStyles(createStyles);
  const oldestFirst = useMemo(
    () => [...messages].sort((a, b) => a.sendTime - b.sendTime),
    [messages],
  );
  return (
    <Screen safeArea={false}>
      <FlatList
        data={oldestFirst}
        renderItem={({ item, index }) => <Item item={item} place={index} />}
        initialNumToRender={20}
        contentContainerStyle={styles.content}
        ListEmptyComponent={<Empty title="暂无消息记录" style={styles.empty} />}
      />
    </Screen>
  );
}

function Item({ item, place }: { item: MergeForwardItem; place: number }) {
  const styles = useThemedStyles(createStyles);
  const user = useAuthStore(state => state.user);
  const isOwn = isOwnId(item.senderId, user);
  const message = useMemo(
    () => messageOfItem(item, { id: `record-${item.sendTime}-${place}`, isMe: isOwn }),
    [item, place, isOwn],
  );
  const name = isOwn ? user?.nickname || user?.name || '我' : item.senderName;
  const sentAt = new Date(item.sendTime);
  const avatar = isOwn ? (user?.avatar ?? undefined) : item.senderAvatar;
  return (
    <View role="group" aria-label={name} style={[styles.row, isOwn && styles.ownRow]}>
      <Avatar source={{ uri: avatar }} name={name} size={32} />
      <View style={[styles.column, isOwn && styles.ownColumn]}>
        {!isOwn && (
          <AppText variant="caption" tone="tertiary" numberOfLines={1}>
            {name}
          </AppText>
        )}
        <BubbleFrame message={message} isHighlighted={false} />
        {sentAt.getTime() > 0 && (
          <AppText variant="caption" tone="tertiary">
            {timeOf(sentAt)}
          </AppText>
        )}
      </View>
    </View>
  );
}

/** "3/7 09:05" */
const timeOf = (date: Date) => `${date.getMonth() + 1}/${date.getDate()} ${toClockTime(date)}`;

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: {
      flexGrow: 1,
      gap: spacing.space4,
      padding: spacing.space4,
      paddingBottom: spacing.space8,
    },
    empty: { flex: 1 },
    row: { flexDirection: 'row', gap: spacing.space2 },
    ownRow: { flexDirection: 'row-reverse' },
    column: { flexShrink: 1, maxWidth: '76%', alignItems: 'flex-start', gap: spacing.space1 },
    ownColumn: { alignItems: 'flex-end' },
  });

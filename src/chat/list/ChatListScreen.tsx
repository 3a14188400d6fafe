import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { FlatList, Pressable, StyleSheet, View } from 'react-native';
import { useToday } from '../../core/device/today';
import { logWarn } from '../../core/log';
import { localTime } from '../../core/time/calendar';
import { formatTimeLabel } from '../../core/time/timeLabel';
import { useTCPConnection } from '../../im/connection/coordinator';
import { useGroupStore } from '../../im/groups/groupStore';
import { sendUnstored } from '../../im/messages/sendMessage';
import type { Unstored } from '../../im/messages/unstored';
import { isApplicationBotUser } from '../../im/people/bots';
import { useFriendStore } from '../../im/people/friendStore';
import { type SessionRow, sessionDAO, sqliteService } from '../../storage';
import {
  type AppTheme,
  confirm,
  Empty,
  IconButton,
  MessageEmpty,
  PageSpinner,
  Screen,
  ScreenHeader,
  SearchBar,
  useThemedStyles,
} from '../../ui';
import { CreateMenu } from './CreateMenu';
import { refreshConversations, useConversations } from './conversations';
import { SessionItem } from './SessionItem';
import { closeOpenRow, type RowAction } from './SwipeableRow';
import { resolveSessionDisplay } from './sessionDisplay';

export function ChatListScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const { rows, isLoading } = useConversations();
  const friends = useFriendStore(state => state.friends);
  const groups = useGroupStore(state => state.groups);
  const [isSwiping, setIsSwiping] = useState(false);
  const [isPulled, setIsPulled] = useState(false);
  const actionsOf = useSessionActions();
  const today = localTime(useToday());

  const { hasFailed, start } = useStorage();

  const openSearch = () => navigation.navigate('Search', {});
  const open = useCallback(
    (session: SessionRow, name: string) => {
      const isGroup = session.type === 1;
      const sessionId = isGroup ? session.group_id : session.friend_id;
      if (!sessionId) return;
      if (session.unread_num > 0) keep(sessionDAO.updateUnreadCount(session.id, 0));
      navigation.navigate('ChatRoom', { sessionId, name, isGroup });
    },
    [navigation],
  );

  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="首页"
        right={
          <>
            <IconButton icon="magnify" accessibilityLabel="搜索会话" onPress={openSearch} />
            <CreateMenu />
          </>
        }
      />
      <Pressable accessibilityRole="button" accessibilityLabel="搜索" onPress={openSearch}>
        <View aria-hidden style={styles.untouched}>
          <SearchBar value="" editable={false} tabIndex={-1} />
        </View>
      </Pressable>
      <FlatList
        data={rows}
        keyExtractor={session => session.id}
        scrollEnabled={!isSwiping}
        refreshing={isPulled}
        onRefresh={async () => {
          setIsPulled(true);
          await refreshConversations();
          setIsPulled(false);
        }}
        onScroll={closeOpenRow}
        contentContainerStyle={styles.content}
        ItemSeparatorComponent={Separator}
        initialNumToRender={12}
        renderItem={({ item }) => {
          const { displayName, avatar, roleId } = resolveSessionDisplay(item, { friends, groups });
          return (
            <SessionItem
              session={item}
              name={displayName}
              avatar={avatar}
              isApplication={isApplicationBotUser(item.friend_id, roleId)}
              time={formatTimeLabel(item.updated_at, today)}
              actionsOf={actionsOf}
              onOpen={open}
              onSwipe={setIsSwiping}
            />
          );
        }}
        ListEmptyComponent={
          hasFailed ? (
            <Empty
              title="无法打开聊天记录"
              description="请重试，或重新打开澄语"
              buttonText="重试"
              onButtonPress={start}
              style={styles.empty}
            />
          ) : isLoading ? (
            <PageSpinner text="加载中..." />
          ) : (
            <MessageEmpty style={styles.empty} />
          )
        }
      />
    </Screen>
  );
}

/** Also sends what the last start has left, here because nothing can be written before. */
function useStorage() {
  const [hasFailed, setHasFailed] = useState(false);
  const start = useCallback(() => {
    setHasFailed(false);
    const opening = sqliteService.ensureOpen();
    keep(opening.then(() => sendUnstored(resumeUploads)));
    const look = () => setHasFailed(!sqliteService.isReady());
    opening.then(look, look);
  }, []);
  useEffect(start, [start]);
  return { hasFailed, start };
}

/** What can be done with a conversation. */
function useSessionActions() {
  const { syncSessionDelete } = useTCPConnection();
  return useCallback(
    (session: SessionRow): RowAction[] => {
      // The server hears of it even when the phone is offline now.
      const hide = () => {
        const { group_id: groupId, friend_id: friendId } = session;
        syncSessionDelete(groupId ? { groupId } : { friendId });
        keep(sessionDAO.deleteSession(session.id));
      };
      const markUnread = () => keep(sessionDAO.markUnread(session.id));
      const askToDelete = async () => {
        if (await confirm('提示', '确定删除该会话？', { confirmText: '删除', danger: true }))
          hide();
      };
      return [
        { label: '标记未读', tone: 'accent', onPress: markUnread },
        { label: '不显示', tone: 'warning', onPress: hide },
        { label: '删除', tone: 'danger', onPress: askToDelete },
      ];
    },
    [syncSessionDelete],
  );
}

/** Fetched only when there is something to upload: the first screen needs none of it. */
const resumeUploads = async (left: Unstored[]) =>
  (await import('../../media/upload/sendMedia')).resumeUploads(left);

/** After a failure the row still shows what is stored. */
const keep = (change: Promise<unknown>) =>
  void change.catch(error => logWarn('[ChatList] Failed to store a change:', error));

function Separator() {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.separator}>
      <View style={styles.line} />
    </View>
  );
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    content: { flexGrow: 1, backgroundColor: colors.surface.primary },
    untouched: { pointerEvents: 'none' },
    empty: { flex: 1 },
    // On the ground of the rows, so that only the line is seen between them.
    separator: { backgroundColor: colors.surface.primary },
    line: {
      height: StyleSheet.hairlineWidth,
      marginLeft: 80,
      backgroundColor: colors.border.default,
    },
  });

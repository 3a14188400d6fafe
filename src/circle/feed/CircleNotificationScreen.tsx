import { useNavigation } from '@react-navigation/native';
import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { logWarn } from '../../core/log';
import { queryClient } from '../../core/query/queryClient';
import { toDateKeyFromDate } from '../../core/time/calendar';
import { circleApi, circleUnreadQuery } from '../../im/circle/circleApi';
import { AppText, Avatar, Empty, ListRow, QueryList, Screen } from '../../ui';
import { notificationsQuery } from './queries';

const WHAT_HAPPENED = { LIKE: '赞了你的动态', COMMENT: '评论了你的动态', REPLY: '回复了你' };

export function CircleNotificationScreen() {
  const navigation = useNavigation();
  const query = useInfiniteQuery(notificationsQuery);
  useEffect(() => {
    circleApi.readAllNotifications().then(
      () => queryClient.invalidateQueries(circleUnreadQuery),
      error => logWarn('[circle] Notifications stay unread:', error),
    );
  }, []);

  return (
    <Screen safeArea={false}>
      <QueryList
        query={query}
        keyOf={({ id }) => id}
        empty={<Empty title="暂无圈子消息" />}
        renderItem={({ actor, type, postId, createdAt }) => (
          <ListRow
            title={actor.name}
            subtitle={type && WHAT_HAPPENED[type]}
            leading={<Avatar source={{ uri: actor.avatar }} name={actor.name} size={42} />}
            trailing={
              <AppText variant="caption" tone="tertiary">
                {createdAt && toDateKeyFromDate(createdAt)}
              </AppText>
            }
            showChevron={false}
            onPress={() => navigation.navigate('CircleDetail', { postId })}
          />
        )}
      />
    </Screen>
  );
}

import { useNavigation } from '@react-navigation/native';
import { keepPreviousData, useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { logWarn } from '../core/log';
import { pagedQuery } from '../core/query/pagedQuery';
import { useSettled } from '../core/query/useSettled';
import { useTCPConnection } from '../im/connection/coordinator';
import { friendApi } from '../im/people/friendApi';
import { useFriendStore } from '../im/people/friendStore';
import { refreshFriendApplyCount } from '../im/people/friendSync';
import { Empty, QueryList, Screen, SearchBar } from '../ui';
import { FriendRequestItem } from './FriendRequestItem';

const requestsQuery = (keyword: string) =>
  pagedQuery(['friendRequests', { keyword }], page =>
    friendApi.getFriendApplyPage({ ...page, keyword }),
  );

export function FriendRequestsScreen() {
  const navigation = useNavigation();
  useTCPConnection();
  const [search, setSearch] = useState('');
  const keyword = useSettled(search);
  const requests = useInfiniteQuery({
    ...requestsQuery(keyword),
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
  const { refetch } = requests;

  useEffect(() => {
    refreshFriendApplyCount().catch(error => logWarn('Load friend apply count error:', error));
    // It changes when somebody asks, and when the user has answered on another device.
    return useFriendStore.subscribe(({ friendApplyCount }, before) => {
      if (friendApplyCount !== before.friendApplyCount) void refetch();
    });
  }, [refetch]);

  return (
    <Screen safeArea={false}>
      <SearchBar value={search} onChangeText={setSearch} />
      <QueryList
        query={requests}
        search={keyword}
        keyOf={request => request.id}
        renderItem={request => (
          <FriendRequestItem
            request={request}
            onOpen={() => navigation.navigate('UserProfile', { userId: request.userId })}
          />
        )}
        empty={<Empty title="暂无好友申请" />}
      />
    </Screen>
  );
}

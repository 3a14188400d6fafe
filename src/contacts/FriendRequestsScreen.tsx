import { useNavigation } from '@react-navigation/native';
import { infiniteQueryOptions, keepPreviousData, useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { logWarn } from '../core/log';
import { useTCPConnection } from '../im/connection/coordinator';
import { friendApi } from '../im/people/friendApi';
import { useFriendStore } from '../im/people/friendStore';
import { refreshFriendApplyCount } from '../im/people/friendSync';
import {
  type AppTheme,
  Empty,
  LoadingState,
  NetworkError,
  Screen,
  SearchInput,
  useThemedStyles,
} from '../ui';
import { FriendRequestItem } from './FriendRequestItem';

const PAGE_SIZE = 20;
/** Milliseconds without a keystroke before the server is asked. */
const TYPING_PAUSE = 300;

const requestsQuery = (keyword: string) =>
  infiniteQueryOptions({
    queryKey: ['friendRequests', { keyword }],
    queryFn: ({ pageParam: pageNo }) =>
      friendApi.getFriendApplyPage({ pageNo, pageSize: PAGE_SIZE, keyword }),
    initialPageParam: 1,
    getNextPageParam: (last, pages) =>
      last.data.length < PAGE_SIZE ? undefined : pages.length + 1,
    staleTime: 0,
  });

export function FriendRequestsScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  useTCPConnection();
  const [search, setSearch] = useState('');
  const keyword = useSettled(search, TYPING_PAUSE);
  const requests = useInfiniteQuery({
    ...requestsQuery(keyword),
    placeholderData: keepPreviousData,
  });
  const { refetch } = requests;
  const [isPulled, setIsPulled] = useState(false);

  useEffect(() => {
    refreshFriendApplyCount().catch(error => logWarn('Load friend apply count error:', error));
    // It changes when somebody asks, and when the user has answered on another device.
    return useFriendStore.subscribe(({ friendApplyCount }, before) => {
      if (friendApplyCount !== before.friendApplyCount) void refetch();
    });
  }, [refetch]);

  const pull = async () => {
    setIsPulled(true);
    await refetch();
    setIsPulled(false);
  };

  return (
    <Screen safeArea={false}>
      <View style={styles.search}>
        <SearchInput value={search} onChangeText={setSearch} />
      </View>
      <FlatList
        data={withoutRepeats(requests.data?.pages.flatMap(page => page.data) ?? [])}
        keyExtractor={request => request.id}
        renderItem={({ item }) => (
          <FriendRequestItem
            request={item}
            onOpen={() => navigation.navigate('UserProfile', { userId: item.userId })}
          />
        )}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        refreshing={isPulled}
        onRefresh={pull}
        onEndReachedThreshold={0.5}
        onEndReached={() => {
          if (requests.hasNextPage && !requests.isFetching) void requests.fetchNextPage();
        }}
        ListFooterComponent={
          requests.isFetchingNextPage ? <LoadingState style={styles.more} /> : undefined
        }
        ListEmptyComponent={
          requests.isPending ? (
            <LoadingState text="加载中..." style={styles.fill} />
          ) : requests.isError ? (
            <NetworkError onButtonPress={() => void refetch()} />
          ) : (
            <Empty title="暂无好友申请" />
          )
        }
      />
    </Screen>
  );
}

/** The pages shift when somebody new asks between one and the next. */
const withoutRepeats = <Item extends { id: string }>(items: readonly Item[]) => [
  ...new Map(items.map(item => [item.id, item])).values(),
];

/** The value once it has stayed the same for a while. */
function useSettled<Value>(value: Value, milliseconds: number): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), milliseconds);
    return () => clearTimeout(timer);
  }, [value, milliseconds]);
  return settled;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    search: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space2 },
    content: { flexGrow: 1 },
    fill: { flex: 1 },
    more: { minHeight: 56 },
  });

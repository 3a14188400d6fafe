import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logWarn } from '../core/log';
import { useFriendStore } from '../im/people/friendStore';
import { refreshFriendApplyCount, refreshFriends } from '../im/people/friendSync';
import {
  type AppTheme,
  Badge,
  Empty,
  IconButton,
  ListRow,
  NetworkError,
  Screen,
  ScreenHeader,
  SearchEmpty,
  SearchInput,
  Toast,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';
import { ContactList } from './ContactList';
import { ContactSkeleton } from './ContactRows';
import { findContacts, toContacts, toRows } from './contacts';

export function ContactsScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const friends = useFriendStore(state => state.friends);
  const friendApplyCount = useFriendStore(state => state.friendApplyCount);
  const [search, setSearch] = useState('');
  const isSearching = search.trim() !== '';
  const contacts = useMemo(() => toContacts(friends), [friends]);
  const rows = useMemo(() => toRows(findContacts(contacts, search)), [contacts, search]);
  const { state, refresh } = useFreshFriends();
  const [isPulled, setIsPulled] = useState(false);
  const [hasPullFailed, setHasPullFailed] = useState(false);

  const open = useCallback(
    (userId: string) => navigation.navigate('UserProfile', { userId }),
    [navigation],
  );
  const pull = async () => {
    setIsPulled(true);
    setHasPullFailed(!(await refresh()));
    setIsPulled(false);
  };

  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="通讯录"
        right={
          <IconButton
            icon="account-plus-outline"
            size={24}
            accessibilityLabel="添加好友"
            onPress={() => navigation.navigate('AddFriend')}
          />
        }
      />
      <View style={styles.search}>
        <SearchInput value={search} onChangeText={setSearch} />
      </View>
      <ContactList
        rows={rows}
        onOpen={open}
        hasIndex={!isSearching}
        isRefreshing={isPulled}
        onRefresh={pull}
        header={
          !isSearching && (
            <ListRow
              title="新添加的人"
              leading={<Icon name="account-plus-outline" />}
              trailing={friendApplyCount > 0 && <Badge value={friendApplyCount} />}
              onPress={() => navigation.navigate('FriendRequests')}
            />
          )
        }
        empty={
          state === 'failed' && contacts.length === 0 ? (
            <NetworkError onButtonPress={refresh} />
          ) : state === 'loading' && contacts.length === 0 ? (
            <ContactSkeleton />
          ) : isSearching ? (
            <SearchEmpty
              title="未找到联系人"
              description={`没有找到与“${search}”相关的结果，请尝试其他关键词`}
            />
          ) : (
            <Empty title="通讯录为空" description="还没有添加联系人，点击右上角开始添加好友" />
          )
        }
      />
      <Toast
        visible={hasPullFailed}
        message="刷新失败，请检查网络设置"
        onHide={() => setHasPullFailed(false)}
      />
    </Screen>
  );
}

/** Brings the list up to date whenever it is behind while the screen shows. */
function useFreshFriends() {
  const needsRefresh = useFriendStore(state => state.needsRefresh);
  const [hasFailed, setHasFailed] = useState(false);

  const refresh = useCallback(async () => {
    setHasFailed(false);
    refreshFriendApplyCount().catch(error => logWarn('Load friend apply count error:', error));
    const isFresh = await refreshFriends();
    setHasFailed(!isFresh);
    return isFresh;
  }, []);

  useFocusEffect(
    useCallback(() => {
      if (needsRefresh) void refresh();
    }, [needsRefresh, refresh]),
  );

  // Somebody else may have brought it up to date since it failed here.
  const state = !needsRefresh ? 'loaded' : hasFailed ? 'failed' : 'loading';
  return { state, refresh } as const;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    search: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space2 },
  });

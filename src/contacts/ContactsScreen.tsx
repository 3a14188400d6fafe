import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { PersonList } from '../people/PersonList';
import { PersonRow, PersonSkeleton } from '../people/PersonRow';
import { useFriendPeople } from '../people/person';
import { useFreshFriends } from '../people/useFreshFriends';
import {
  Empty,
  IconButton,
  NetworkError,
  Screen,
  ScreenHeader,
  SearchBar,
  SearchEmpty,
  showToast,
} from '../ui';
import { QuickActions } from './QuickActions';

export function ContactsScreen() {
  const navigation = useNavigation();
  const contacts = useFriendPeople();
  const [search, setSearch] = useState('');
  const isSearching = search.trim() !== '';
  const { state, refresh } = useFreshFriends();
  const [isPulled, setIsPulled] = useState(false);

  const pull = async () => {
    setIsPulled(true);
    if (!(await refresh())) showToast('刷新失败，请检查网络设置');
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
      <SearchBar value={search} onChangeText={setSearch} />
      <PersonList
        people={contacts}
        search={search}
        renderPerson={(person, height) => (
          <PersonRow
            person={person}
            height={height}
            onPress={() => navigation.navigate('UserProfile', { userId: person.userId })}
          />
        )}
        isRefreshing={isPulled}
        onRefresh={pull}
        header={<QuickActions />}
        empty={
          state === 'failed' && contacts.length === 0 ? (
            <NetworkError onButtonPress={refresh} />
          ) : state === 'loading' && contacts.length === 0 ? (
            <PersonSkeleton />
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
    </Screen>
  );
}

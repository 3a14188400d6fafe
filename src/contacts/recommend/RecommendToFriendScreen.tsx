import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { useTCPConnection } from '../../im/connection/coordinator';
import { useGroupStore } from '../../im/groups/groupStore';
import { LetterRow, PersonRow } from '../../people/PersonRow';
import { useFriendPeople } from '../../people/person';
import { SendToBar } from '../../people/SendToBar';
import { useFreshFriends } from '../../people/useFreshFriends';
import { showAlert } from '../../platform/dialogs/alert';
import { uuid } from '../../platform/system/crypto';
import {
  AboveKeyboard,
  Empty,
  Screen,
  SearchBar,
  useAction,
  useNewest,
  useSearchedList,
} from '../../ui';
import { sendPersonalCard, sendPersonalCardToGroup } from './personalCard';
import { type Recipient, recipientRows, recipientsOf } from './recipients';

export function RecommendToFriendScreen(card: ScreenProps<'RecommendToFriend'>) {
  const navigation = useNavigation();
  useTCPConnection();
  useFreshFriends();
  const friends = useFriendPeople();
  const groups = useGroups();
  const [search, setSearch] = useState('');
  const sections = useMemo(() => recipientsOf(card, friends, groups), [card, friends, groups]);
  /** In the order in which they were ticked. */
  const [selected, setSelected] = useState<readonly Recipient[]>([]);
  // A card that failed may still go out by itself: the next attempt must be the same message.
  const attempts = useRef(new Map<string, string>()).current;

  const isSelected = ({ key }: Recipient) => selected.some(other => other.key === key);
  const untick = ({ key }: Recipient) => setSelected(all => all.filter(other => other.key !== key));

  const press = useNewest((recipient: Recipient) => {
    if (isSelected(recipient)) untick(recipient);
    else setSelected([...selected, recipient]);
  });

  const send = useAction(
    async (recipients: readonly Recipient[]) => {
      for (const recipient of recipients) {
        const { key, userId, isGroup } = recipient;
        const fingerprint = attempts.get(key) ?? uuid();
        attempts.set(key, fingerprint);
        await (isGroup ? sendPersonalCardToGroup : sendPersonalCard)(userId, card, fingerprint);
        untick(recipient);
      }
    },
    {
      failureTitle: '发送失败',
      failure: '名片发送失败，请重试',
      onDone: (_, recipients) => {
        showAlert('已发送', `已推荐给 ${recipients.length} 个会话`);
        navigation.goBack();
      },
    },
  );

  return (
    <Screen safeArea={false}>
      <AboveKeyboard>
        <SearchBar value={search} onChangeText={setSearch} placeholder="搜索好友或群聊" />
        <FlatList
          {...useSearchedList(search)}
          data={recipientRows(sections, search)}
          renderItem={({ item }) =>
            'title' in item ? (
              <LetterRow letter={item.title} height={28} />
            ) : (
              <PersonRow
                person={item}
                checked={isSelected(item)}
                disabled={send.isBusy}
                onPress={press}
              />
            )
          }
          initialNumToRender={20}
          contentContainerStyle={styles.list}
          ListEmptyComponent={<Empty title="暂无可推荐的对象" />}
        />
        <SendToBar
          count={selected.length}
          label="发送"
          isBusy={send.isBusy}
          onSend={() => send.run(selected)}
        />
      </AboveKeyboard>
    </Screen>
  );
}

function useGroups() {
  useEffect(() => {
    const { groups, hydrateFromDb } = useGroupStore.getState();
    // Without them the friends are still offered.
    if (groups.length === 0) hydrateFromDb().catch(() => {});
  }, []);
  return useGroupStore(state => state.groups);
}

const styles = StyleSheet.create({
  list: { flexGrow: 1 },
});

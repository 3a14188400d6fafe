import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { useGroupStore } from '../../im/groups/groupStore';
import { isViewingConversation } from '../../im/messages/banner';
import { useFriendStore } from '../../im/people/friendStore';
import { ensureFriendsFresh } from '../../im/people/friendSync';
import { wakeClassifier } from '../../media/moderation/demand';
import {
  AppText,
  type AppTheme,
  Avatar,
  BackButton,
  confirm,
  Empty,
  ListRow,
  Screen,
  ScreenHeader,
  SearchBar,
  SearchEmpty,
  SectionHeader,
  TextButton,
  useAction,
  useDismiss,
  useSearchedList,
  useThemedStyles,
} from '../../ui';
import { useConversations } from '../list/conversations';
import { shareSections } from './candidates';
import { ShareConfirmationModal } from './ShareConfirmationModal';
import { useIncomingShareStore } from './shareStore';
import type { IncomingShareTarget } from './shareTask';

const TITLE = '选择发送到';

export function ShareConversationPickerScreen({ taskId }: ScreenProps<'ShareConversationPicker'>) {
  const navigation = useNavigation();
  const task = useIncomingShareStore(({ activeTask }) =>
    activeTask?.id === taskId ? activeTask : null,
  );
  const store = useIncomingShareStore.getState();
  /** The chat that it was dropped on, or pasted into. */
  const meant = task?.status === 'pending' && task.target;
  const [target, setTarget] = useState(meant || null);
  const hasPictures = task?.items.some(
    ({ mediaKind }) => mediaKind === 'image' || mediaKind === 'video',
  );
  useEffect(() => {
    if (hasPictures) wakeClassifier();
  }, [hasPictures]);

  // Only now: a tap on the wrong row must not make a half-sent share begin anew.
  const send = useAction(
    async (to: IncomingShareTarget, note: string) => {
      await store.setTarget(to);
      await store.setNote(note);
      await store.setTaskStatus('confirmed');
    },
    {
      failure: '保存分享内容失败，请重试',
      onDone(_, { id, name, type }) {
        setTarget(null);
        const room = {
          sessionId: id,
          name,
          isGroup: type === 'group',
          incomingShareTaskId: taskId,
        };
        // Back to the chat, if they have come from it.
        const below = navigation.getState()?.routes.at(-2);
        const lead = isViewingConversation(below, id) ? StackActions.popTo : StackActions.replace;
        navigation.dispatch(lead('ChatRoom', room));
      },
    },
  );
  const abandon = useAction(store.abandonTask, {
    failure: '删除分享内容失败，请重试',
    onDone() {
      navigation.goBack();
      void store.loadPendingTask();
    },
  });
  // What came in a browser is still where it was taken from: it doesn't wait to be asked about again.
  useDismiss(task !== null && !task.source && !target, abandon.run);
  const askToAbandon = async () => {
    const answers = { cancelText: '继续分享', confirmText: '放弃', danger: true };
    if (await confirm('放弃本次分享？', '已缓存的分享内容将被删除。', answers)) await abandon.run();
  };

  if (!task) {
    return (
      <Screen safeArea={false}>
        <ScreenHeader title={TITLE} left={<BackButton />} />
        {!abandon.isBusy && <Empty title="分享任务已失效" />}
      </Screen>
    );
  }
  return (
    <Screen safeArea={false}>
      <ScreenHeader title={TITLE} right={<TextButton title="取消" onPress={askToAbandon} />} />
      <Conversations onPick={setTarget} />
      {target && (
        <ShareConfirmationModal
          task={task}
          target={target}
          isBusy={send.isBusy}
          onCancel={() => (meant ? abandon.run() : setTarget(null))}
          onConfirm={note => send.run(target, note)}
        />
      )}
    </Screen>
  );
}

function Conversations({ onPick }: { onPick(target: IncomingShareTarget): void }) {
  const styles = useThemedStyles(createStyles);
  const [search, setSearch] = useState('');
  const { rows: sessions } = useConversations();
  const friends = useFriendStore(state => state.friends);
  const groups = useGroupStore(state => state.groups);
  useEffect(() => void ensureFriendsFresh(), []);
  const sections = useMemo(
    () => shareSections({ sessions, friends, groups }, search),
    [sessions, friends, groups, search],
  );
  return (
    <>
      <SearchBar value={search} onChangeText={setSearch} placeholder="搜索好友或群聊" />
      <SectionList
        {...useSearchedList<SectionList<IncomingShareTarget, (typeof sections)[number]>>(search)}
        sections={sections}
        keyExtractor={({ type, id }) => `${type} ${id}`}
        stickySectionHeadersEnabled={false}
        initialNumToRender={20}
        contentContainerStyle={styles.content}
        renderSectionHeader={({ section }) => (
          <View style={styles.section}>
            <SectionHeader title={section.title} />
          </View>
        )}
        renderItem={({ item }) => (
          <ListRow
            title={item.name}
            leading={
              <Avatar
                source={{ uri: item.avatar }}
                name={item.name}
                isGroup={item.type === 'group'}
              />
            }
            trailing={
              <AppText variant="footnote" tone="tertiary">
                {item.type === 'group' ? '群聊' : '单聊'}
              </AppText>
            }
            showChevron={false}
            onPress={() => onPick(item)}
          />
        )}
        ListEmptyComponent={search.trim() ? <SearchEmpty /> : <Empty title="暂无好友或群聊" />}
      />
    </>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { flexGrow: 1, paddingBottom: spacing.space8 },
    section: { paddingHorizontal: spacing.space4 },
  });

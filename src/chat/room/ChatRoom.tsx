/** One conversation: its messages, and what can be done in it. */
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import {
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { KeyboardAvoidingView, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useAuthStore } from '../../auth/authStore';
import { extractPureUserId } from '../../core/ids';
import { useTCPConnection } from '../../im/connection/coordinator';
import { explain } from '../../im/explain';
import { useMessageStore } from '../../im/messages/messageStore';
import { Screen, ScreenHeader, Toast } from '../../ui';
import { AntiFraudBanner } from '../antiFraud/AntiFraudBanner';
import { useAntiFraudBanner } from '../antiFraud/useAntiFraudBanner';
import type { OutgoingMessage } from '../controller/outgoingMessage';
import { useMessages } from '../controller/useMessages';
import type { DisplayMessage } from '../displayMessage';
import { MessageList, type MessageListHandle } from '../messages/MessageList';
import type { Frame } from '../messages/popoverPlacement';
import { BottomBar, MutedNotice } from './BottomBar';
import { CsStatusBar } from './CsStatusBar';
import { bottomBarOf, type RoomParams } from './conversation';
import { InputBar } from './InputBar';
import { type MenuTarget, MessageMenu } from './MessageMenu';
import { MultiSelectBar, SelectBelowButton } from './MultiSelectBar';
import { startReading } from './reading';
import { useConversationInfo } from './useConversationInfo';

interface Props extends RoomParams {
  backButton: ReactNode;
}

export function ChatRoom({ peer, name, openAt, backButton }: Props) {
  const { id, isGroup } = peer;
  const { title, isMuted } = useConversationInfo({ peer, name });
  const { messages, isLoadingMore, loadMore, send, retry, recall, remove } = useMessages({
    id,
    isGroup,
    openAt,
  });
  const user = useAuthStore(state => state.user);
  const { multiSelectMode, selectedIds, toggleSelect } = useSelection();
  const [menu, setMenu] = useState<MenuTarget | null>(null);
  const list = useRef<MessageListHandle>(null);
  const highlight = useOpenAt(openAt, messages, list);
  const showsFraudWarning = useAntiFraudBanner(id, messages);

  const { syncSessionRead } = useTCPConnection();
  useFocusEffect(
    useCallback(
      () => startReading({ id, isGroup }, syncSessionRead),
      [id, isGroup, syncSessionRead],
    ),
  );

  const navigation = useNavigation();
  const openProfile = useCallback(
    ({ senderId }: DisplayMessage) =>
      navigation.navigate('UserProfile', { userId: extractPureUserId(senderId) }),
    [navigation],
  );
  const openMenu = useCallback(
    (message: DisplayMessage, frame: Frame) => setMenu({ message, frame }),
    [],
  );
  const [toast, setToast] = useState('');
  const sendAgain = useCallback(
    ({ id }: DisplayMessage) => retry(id).catch(error => setToast(explainRefusal(error))),
    [retry],
  );
  const sendNew = (message: OutgoingMessage) => {
    send(message).catch(error => setToast(explainRefusal(error)));
    // Once it is in the list, also for a reader who has scrolled up.
    requestAnimationFrame(() => list.current?.scrollToNewest());
  };

  const bottomBar = bottomBarOf({ peer, isMuted, isSelecting: multiSelectMode });
  return (
    <Screen safeArea={false}>
      <KeyboardAvoidingView behavior="padding" style={styles.fill}>
        <ScreenHeader title={title} left={backButton} />
        <CsStatusBar conversationId={id} />
        {showsFraudWarning && <AntiFraudBanner />}
        <View style={styles.fill}>
          <MessageList
            ref={list}
            messages={messages}
            loadingMore={isLoadingMore}
            onLoadMore={loadMore}
            currentUserAvatar={user?.avatar ?? undefined}
            currentUserName={user?.nickname || user?.name || undefined}
            targetName={title}
            groupId={isGroup ? id : undefined}
            {...highlight}
            isMultiSelectMode={multiSelectMode}
            selectedIds={selectedIds}
            onToggleSelect={toggleSelect}
            onAvatarPress={openProfile}
            onBubbleLongPress={openMenu}
            onRetry={sendAgain}
          />
          {multiSelectMode && <SelectBelowButton messages={messages} />}
        </View>
        {bottomBar === 'none' ? (
          <SafeAreaView edges={['bottom']} />
        ) : (
          <BottomBar>
            {bottomBar === 'selection' && <MultiSelectBar remove={remove} />}
            {bottomBar === 'muted' && <MutedNotice />}
            {bottomBar === 'input' && <InputBar peer={peer} onSend={sendNew} />}
          </BottomBar>
        )}
      </KeyboardAvoidingView>
      <MessageMenu
        conversationId={id}
        target={menu}
        onClose={() => setMenu(null)}
        recall={recall}
        remove={remove}
        onNotice={setToast}
      />
      <Toast visible={toast !== ''} message={toast} onHide={() => setToast('')} />
    </Screen>
  );
}

/** Any other failure is said by the mark of the message alone. */
const explainRefusal = (error: unknown) => explain(error, '');

/** In the store, since a push may open another room above this one: that one begins without. */
function useSelection() {
  const { exitMultiSelect, toggleSelect } = useMessageStore.getState();
  useLayoutEffect(exitMultiSelect, [exitMultiSelect]);
  return {
    multiSelectMode: useMessageStore(state => state.multiSelectMode),
    selectedIds: useMessageStore(state => state.selectedIds),
    toggleSelect,
  };
}

/** Scrolls to the message that the room was opened for as soon as it is there, once. */
function useOpenAt(
  openAt: string | undefined,
  messages: readonly DisplayMessage[],
  list: RefObject<MessageListHandle | null>,
) {
  const [highlightedMessageId, setHighlighted] = useState(openAt);
  const isThere = openAt !== undefined && messages.some(({ id }) => id === openAt);
  useEffect(() => {
    if (isThere) list.current?.scrollToMessage(openAt);
  }, [isThere, openAt, list]);
  return {
    highlightedMessageId,
    onHighlightComplete: useCallback(() => setHighlighted(undefined), []),
  };
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

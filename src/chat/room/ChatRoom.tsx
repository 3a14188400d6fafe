/** One conversation: its messages, and what can be done in it. */

import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type ReactNode, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { KeyboardAvoidingView, type LayoutChangeEvent, Pressable, StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { explainWriteFailure } from '../../core/diskFull';
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { useHandedBack } from '../../core/navigation/results';
import { useOpenedAgain } from '../../core/navigation/useOpenedAgain';
import { useTCPConnection } from '../../im/connection/coordinator';
import { useMessageStore } from '../../im/messages/messageStore';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import type { LocationData } from '../../media/location/locationData';
import { sendMediaMessage } from '../../media/upload/sendMedia';
import { keyboard } from '../../platform/input/keyboard';
import { BackButton, IconButton, Screen, ScreenHeader, showToast, useDismiss } from '../../ui';
import { useCrowdsScreen } from '../../ui/overlays/crowding';
import { AntiFraudBanner } from '../antiFraud/AntiFraudBanner';
import { useAntiFraudBanner } from '../antiFraud/useAntiFraudBanner';
import type { OpenConversation } from '../controller/openConversation';
import { useMessages } from '../controller/useMessages';
import type { DisplayMessage } from '../displayMessage';
import { MessageList, type MessageListHandle } from '../messages/MessageList';
import type { Frame } from '../messages/menu/popoverPlacement';
import { type Room, RoomContext } from '../roomContext';
import { BarNotice, BottomBar } from './BottomBar';
import { CsStatusBar } from './CsStatusBar';
import { bottomBarOf, type RoomParams } from './conversation';
import { HEADER_BUTTONS } from './headerButtons';
import { InputBar } from './input/InputBar';
import type { Panel } from './input/InputPanel';
import { MessageMenu } from './MessageMenu';
import { MultiSelectBar, SelectBelowButton } from './MultiSelectBar';
import { isSelectable } from './messageRules';
import { startReading } from './reading';
import { useConversationInfo } from './useConversationInfo';

interface Props extends RoomParams {
  /** A place that was picked for this room. */
  locationData?: LocationData;
}

export function ChatRoom({ peer, name, openAt, locationData }: Props) {
  const { id, isGroup } = peer;
  const { title, heading, isMuted, isOutsider } = useConversationInfo({ peer, name });
  const { conversation, isLoadingMore, isRefreshing, ...loaded } = useMessages({ ...peer, openAt });
  const { messages, menu, openMenu, place } = useMenu(loaded.messages, conversation);
  const user = useAuthStore(state => state.user);
  const { multiSelectMode, selectedIds, toggleSelect } = useSelection();
  const [presented, setPresented] = useState<ReactNode>(null);
  const [panel, setPanel] = useState<Panel | null>(null);
  useCrowdsScreen(panel !== null || multiSelectMode);
  const list = useRef<MessageListHandle>(null);
  const { locate, ...highlight } = useHighlight(openAt);
  useOpenedAgain(() => list.current?.scrollToNewest());
  const room = useMemo((): Room => {
    const { loadMore, refresh, send, retry, recall, remove, update, getState } = conversation;
    // Once it is in the list, also for a reader who has scrolled up.
    const showNewest = () => requestAnimationFrame(() => list.current?.scrollToNewest());
    return {
      peer,
      title,
      loadMore,
      refresh,
      send(message) {
        showNewest();
        return send(message);
      },
      sendMedia(media) {
        showNewest();
        return sendMediaMessage(peer, media);
      },
      retry(messageId) {
        showNewest();
        return retry(messageId);
      },
      recall,
      remove,
      update,
      getMessages: () => getState().messages,
      locate,
      present: draw => setPresented(draw(() => setPresented(null))),
      closePanel: () => setPanel(null),
    };
  }, [conversation, peer, title, locate]);
  // Somebody else on this phone may have been warned of the same person.
  const showsFraudWarning = useAntiFraudBanner(`${ownUserId()}-${id}`, messages);

  const { syncSessionRead } = useTCPConnection();
  useFocusEffect(useCallback(() => startReading(peer, syncSessionRead), [peer, syncSessionRead]));

  const navigation = useNavigation();
  const openProfile = useCallback(
    ({ senderId }: DisplayMessage) => navigation.navigate('UserProfile', { userId: senderId }),
    [navigation],
  );
  const sendAgain = useCallback(
    ({ id }: DisplayMessage) => room.retry(id).catch(tellRefusal('retry send failed:')),
    [room],
  );
  const sendNew = (message: OutgoingMessage) => {
    room.send(message).catch(tellRefusal(`Send ${message.type} error:`));
  };
  useHandedBack('locationData', locationData, place =>
    sendNew({ type: 'location', content: place.address, extra: { ...place } }),
  );

  const bottomBar = bottomBarOf({ peer, isMuted, isOutsider, isSelecting: multiSelectMode });
  return (
    <RoomContext value={room}>
      <Screen safeArea={false} reachesEdge>
        <KeyboardAvoidingView behavior="padding" style={styles.fill}>
          <ScreenHeader
            title={heading}
            left={<BackButton />}
            right={<HeaderButtons room={room} />}
          />
          <CsStatusBar conversationId={id} />
          {showsFraudWarning && <AntiFraudBanner />}
          {/* A tap on nothing in particular closes the panel, and puts the keyboard away also where no
              messages are that would. */}
          <Pressable
            accessible={false}
            tabIndex={-1}
            onPress={() => {
              room.closePanel();
              keyboard.dismiss();
            }}
            onLayout={place.onLayout}
            style={[styles.messages, place.style]}
          >
            <MessageList
              // With nothing left of where the reader stood, it opens at its end once more.
              key={loaded.beginnings}
              ref={list}
              messages={messages}
              isCovered={place.isCovered}
              loadingMore={isLoadingMore}
              onLoadMore={loaded.hasMore ? room.loadMore : undefined}
              isRefreshing={isRefreshing}
              onRefresh={room.refresh}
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
          </Pressable>
          {bottomBar === 'none' ? (
            <SafeAreaView edges={['bottom']} />
          ) : (
            <BottomBar>
              {bottomBar === 'selection' && <MultiSelectBar room={room} />}
              {bottomBar === 'muted' && <BarNotice icon="microphone-off" text="全员禁言中" />}
              {bottomBar === 'outside' && (
                <BarNotice icon="account-off-outline" text="该群聊已解散，或你已不在群聊中" />
              )}
              {bottomBar === 'input' && (
                <InputBar room={room} panel={panel} onPanelChange={setPanel} onSend={sendNew} />
              )}
            </BottomBar>
          )}
        </KeyboardAvoidingView>
        {menu && <MessageMenu room={room} {...menu} />}
        {presented}
      </Screen>
    </RoomContext>
  );
}

function HeaderButtons({ room }: { room: Room }) {
  return HEADER_BUTTONS.filter(button => button.isOffered(room)).map(({ label, icon, run }) => (
    <IconButton key={label} icon={icon} accessibilityLabel={label} onPress={() => run(room)} />
  ));
}

/** The server's, or the full device's. Any other failure is said by the mark of the message alone. */
const tellRefusal = (logLine: string) => (error: unknown) => {
  logWarn(`[ChatRoomScreen] ${logLine}`, error);
  const reason = explain(error, explainWriteFailure(error, ''));
  if (reason) showToast(reason);
};

/** In the store, for all rooms: one that opens above another begins without, and leaves it none. */
function useSelection() {
  const { exitMultiSelect, toggleSelect } = useMessageStore.getState();
  useLayoutEffect(() => {
    exitMultiSelect();
    return exitMultiSelect;
  }, [exitMultiSelect]);
  const multiSelectMode = useMessageStore(state => state.multiSelectMode);
  useDismiss(multiSelectMode, exitMultiSelect);
  return {
    multiSelectMode,
    selectedIds: useMessageStore(state => state.selectedIds),
    toggleSelect,
  };
}

interface OpenedMenu {
  id: string;
  frame: Frame;
  /** The messages that were there. */
  held: ReadonlySet<string>;
  /** Of the list. */
  height: number;
}

/**
 * The menu over a message. The list holds still under it: what comes in meanwhile would push the
 * message away, and so would the room that a phone's keyboard leaves when the menu comes.
 */
function useMenu(loaded: readonly DisplayMessage[], { getState }: OpenConversation) {
  const [opened, setOpened] = useState<OpenedMenu>();
  /** A browser took the room away, behind another screen. */
  const [isCovered, setIsCovered] = useState(false);
  const height = useRef(0);
  const message = opened && loaded.find(({ id }) => id === opened.id);
  // It was recalled, or deleted from elsewhere.
  if (opened && !(message && isSelectable(message))) setOpened(undefined);
  return {
    messages: useMemo(
      () => (opened ? loaded.filter(({ id }) => opened.held.has(id)) : loaded),
      [loaded, opened],
    ),
    menu: message && { message, frame: opened.frame, onClose: () => setOpened(undefined) },
    openMenu: useCallback(
      ({ id }: DisplayMessage, frame: Frame) => {
        const held = new Set(getState().messages.map(({ id }) => id));
        setOpened({ id, frame, held, height: height.current });
      },
      [getState],
    ),
    place: {
      isCovered,
      onLayout({ nativeEvent }: LayoutChangeEvent) {
        height.current = nativeEvent.layout.height;
        setIsCovered(height.current === 0);
      },
      style: opened && { flexGrow: 0, flexBasis: opened.height },
    },
  };
}

/** The message that the room was opened for, or that was asked for since. */
function useHighlight(openAt: string | undefined) {
  const [highlightedMessageId, setHighlighted] = useState(openAt);
  return {
    highlightedMessageId,
    locate: setHighlighted,
    onHighlightComplete: useCallback(() => setHighlighted(undefined), []),
  };
}

const styles = StyleSheet.create({ fill: { flex: 1 }, messages: { flex: 1, cursor: 'auto' } });

/** Where messages are written. A keystroke draws nothing but this. */
import { useFocusEffect, useNavigationState, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { subscribeAssistantReply } from '../../../core/messages/assistantReply';
import { withEmojiCharacters } from '../../../core/messages/content';
import { LONGEST_TYPED } from '../../../core/textLimits';
import type { OutgoingMessage } from '../../../im/messages/outgoingMessage';
import { showAlert } from '../../../platform/dialogs/alert';
import { keyboard } from '../../../platform/input/keyboard';
import { growingField } from '../../../platform/input/textFieldStyle';
import { type AppTheme, Button, IconButton, useThemedStyles } from '../../../ui';
import { onClickInto } from '../../../ui/keysAndMouse';
import { lazyScreen } from '../../../ui/screens/lazyScreen';
import { matchHardBlock } from '../../antiFraud/words';
import { RichTextInput, type RichTextInputHandle } from '../../emoji/RichTextInput';
import type { Room } from '../../roomContext';
import { ChatToolbar } from '../../toolbar/ChatToolbar';
import { sendRecording } from '../../voice/sendRecording';
import { VoiceRecorder } from '../../voice/VoiceRecorder';
import { messageOf, withAnsweredMention, withMentions, withReply, withText } from './draft';
import { changeDraft, clearDraft, draftOf, useDraft } from './drafts';
import { InputPanel, type Panel } from './InputPanel';
import { MentionMemberModal } from './MentionMemberModal';
import { QuoteBar } from './QuoteBar';

const EmojiPicker = lazyScreen(
  async () => (await import('../../emoji/EmojiPicker')).EmojiPicker,
  View,
);

/** Milliseconds within which two taps are one double tap. */
const DOUBLE_TAP = 400;

interface Props {
  room: Room;
  /** The room keeps it, since a tap on the messages closes it. */
  panel: Panel | null;
  onPanelChange(panel: Panel | null): void;
  onSend(message: OutgoingMessage): void;
}

export function InputBar({ room, panel, onPanelChange, onSend }: Props) {
  const { peer } = room;
  const styles = useThemedStyles(createStyles);
  const draft = useDraft(peer.id);
  const input = useRef<RichTextInputHandle>(null);

  /** "typing" is the text field once it was asked for: it comes with the keyboard. */
  const [mode, setMode] = useState<'text' | 'typing' | 'voice'>('text');
  const isVoice = mode === 'voice';
  const startTyping = useCallback(() => {
    setMode(current => (current === 'voice' ? 'typing' : current));
    input.current?.focus();
    keyboard.showSoon();
  }, []);
  const closePanel = () => onPanelChange(null);
  /** For who works with keys, when what had the focus goes away. */
  const takeFocus = useCallback(() => {
    if (keyboard.hasKeys()) input.current?.focus();
  }, []);
  const leavePanel = () => {
    closePanel();
    takeFocus();
  };
  const togglePanel = (wanted: Panel) => {
    keyboard.dismiss();
    onPanelChange(panel === wanted ? null : wanted);
  };

  // The menu of the quoted message and the picker take the focus until they have gone.
  const quoteId = draft.quote?.id;
  const isUppermost = useIsUppermost();
  const answer = useEffectEvent(() => {
    if (isUppermost) startTyping();
  });
  useEffect(() => {
    if (quoteId) answer();
  }, [quoteId]);
  const [emojiTab, setEmojiTab] = useState<string>();
  const { openMention } = draft;
  const isPicking = isUppermost && peer.isGroup && openMention?.isAnswered === false;
  useEffect(() => {
    if (isPicking) return startTyping;
  }, [isPicking, startTyping]);

  useFocusEffect(
    useCallback(
      () =>
        subscribeAssistantReply(reply => {
          changeDraft(peer.id, current => withReply(current, reply));
          startTyping();
        }),
      [peer.id, startTyping],
    ),
  );

  const hasText = draft.text.trim() !== '';
  /** A phone's keyboard would take their place. */
  const isBesideEmoji = panel === 'emoji' && keyboard.hasKeys();
  const writeOn = () => {
    if (panel !== 'emoji' || isBesideEmoji) input.current?.focus();
  };
  const send = () => {
    // May be more than was drawn when the button was tapped.
    const written = draftOf(peer.id);
    if (written.text.trim() === '') return;
    if (matchHardBlock(written.text)) {
      showAlert('发送失败', '该消息含违规内容，无法发送');
      return;
    }
    onSend(messageOf(written));
    clearDraft(peer.id);
    writeOn();
  };
  /** The tools' button takes the place of the one that sends: a double tap there is meant for that. */
  const sentAt = useRef(0);
  const sendByTap = () => {
    sentAt.current = Date.now();
    keyboard.afterCorrection(send);
  };
  const openTools = () => {
    if (Date.now() - sentAt.current < DOUBLE_TAP) writeOn();
    else togglePanel('tools');
  };
  const insertEmoji = useCallback(
    (key: string, isBig: boolean) => input.current?.insertEmoji(key, isBig),
    [],
  );
  const sendSticker = useCallback(
    (content: string) => {
      onSend({ type: 'sticker', content });
      takeFocus();
    },
    [onSend, takeFocus],
  );

  return (
    <View>
      {draft.quote && (
        <View style={styles.quote}>
          <QuoteBar room={room} quote={draft.quote} onClose={takeFocus} />
        </View>
      )}
      <View style={styles.row}>
        <IconButton
          icon={isVoice ? 'keyboard-outline' : 'microphone-outline'}
          accessibilityLabel={isVoice ? '切换到文字输入' : '切换到语音输入'}
          onPress={() => {
            closePanel();
            setMode(isVoice ? 'typing' : 'voice');
          }}
        />
        {isVoice ? (
          <VoiceRecorder onRecordEnd={voice => sendRecording(voice, room)} />
        ) : (
          <RichTextInput
            ref={input}
            accessibilityLabel="消息输入框"
            autoFocus={mode === 'typing' || (keyboard.hasKeys() && panel === null)}
            // An emoji that was picked gives the focus back; only a click says that the panel has served.
            onFocus={() => isBesideEmoji || closePanel()}
            {...onClickInto(closePanel)}
            maxLength={LONGEST_TYPED}
            value={draft.text}
            onChangeText={(text, caret) =>
              changeDraft(peer.id, current => withText(current, text, caret))
            }
            onKeyPress={event => {
              if (!keyboard.isSendKey(event)) return;
              event.preventDefault();
              send();
            }}
            style={styles.input}
          />
        )}
        <IconButton
          icon="emoticon-outline"
          accessibilityLabel="表情"
          aria-expanded={panel === 'emoji'}
          onPress={() => {
            // An emoji needs the text field to go to.
            if (isVoice) setMode('text');
            togglePanel('emoji');
          }}
        />
        {hasText && !isVoice ? (
          <Button title="发送" size="small" containerStyle={styles.send} onPress={sendByTap} />
        ) : (
          <IconButton
            icon="plus-circle-outline"
            accessibilityLabel="更多功能"
            aria-expanded={panel === 'tools'}
            onPress={openTools}
          />
        )}
      </View>
      <InputPanel panel={panel} onClose={leavePanel}>
        {shown =>
          shown === 'tools' ? (
            <ChatToolbar room={room} onChosen={leavePanel} />
          ) : (
            <EmojiPicker
              tab={emojiTab}
              onTabChange={setEmojiTab}
              onEmoji={insertEmoji}
              onSticker={sendSticker}
            />
          )
        }
      </InputPanel>
      {isPicking && (
        <MentionMemberModal
          groupId={peer.id}
          searchText={withEmojiCharacters(openMention.filter)}
          onSelect={picked => changeDraft(peer.id, current => withMentions(current, picked))}
          onClose={() => changeDraft(peer.id, withAnsweredMention)}
        />
      )}
    </View>
  );
}

/**
 * A message that was searched for opens its conversation once more, above the first and with its draft.
 * Any other screen, as that of a call, leaves the picker below as it is.
 */
function useIsUppermost(): boolean {
  const { key, name } = useRoute();
  return useNavigationState(
    ({ routes }) => routes.findLast(route => route.name === name)?.key === key,
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    quote: { paddingHorizontal: spacing.space3, paddingBottom: spacing.space2 },
    row: {
      flexDirection: 'row',
      alignItems: 'flex-end',
      gap: spacing.space1,
      paddingHorizontal: spacing.space1,
    },
    input: {
      flex: 1,
      minWidth: 0,
      minHeight: 44,
      maxHeight: 120,
      paddingHorizontal: spacing.space3,
      paddingVertical: 11,
      borderRadius: radii.xl,
      backgroundColor: colors.background.selected,
      fontSize: 17,
      lineHeight: 22,
      color: colors.text.primary,
      // The caret shows the focus.
      outlineWidth: 0,
      outlineStyle: 'solid',
      ...growingField,
    },
    send: { marginHorizontal: spacing.space1, borderRadius: radii.xl },
  });

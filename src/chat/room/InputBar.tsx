/** Where messages are written. A keystroke draws nothing but this. */
import { useFocusEffect } from '@react-navigation/native';
import { type ComponentRef, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { subscribeAssistantReply } from '../../core/messages/assistantReply';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import type { Peer } from '../../im/messages/peer';
import { showAlert } from '../../platform/screen/alert';
import { keyboard } from '../../platform/screen/keyboard';
import { growingField } from '../../platform/screen/textFieldStyle';
import { type AppTheme, Button, useThemedStyles } from '../../ui';
import { matchHardBlock } from '../antiFraud/words';
import {
  detectMention,
  messageOf,
  type OpenMention,
  withMentions,
  withReply,
  withText,
} from './draft';
import { changeDraft, clearDraft, useDraft } from './drafts';
import { MentionMemberModal } from './MentionMemberModal';
import { QuoteBar } from './QuoteBar';

interface Props {
  peer: Peer;
  onSend(message: OutgoingMessage): void;
}

export function InputBar({ peer, onSend }: Props) {
  const styles = useThemedStyles(createStyles);
  const draft = useDraft(peer.id);
  const input = useRef<ComponentRef<typeof TextInput>>(null);
  const [mention, setMention] = useState<OpenMention | null>(null);
  /** The "@" whose picker was closed: it doesn't open again with the next letter. */
  const answeredAt = useRef<number>(undefined);

  // The menu of the quoted message and the picker take the focus until they have gone.
  const quoteId = draft.quote?.id;
  useEffect(() => {
    if (quoteId) input.current?.focus();
  }, [quoteId]);
  const isPicking = mention !== null;
  useEffect(() => {
    if (isPicking) return () => input.current?.focus();
  }, [isPicking]);

  useFocusEffect(
    useCallback(
      () =>
        subscribeAssistantReply(reply => {
          changeDraft(peer.id, current => withReply(current, reply));
          input.current?.focus();
        }),
      [peer.id],
    ),
  );

  const write = (text: string) => {
    changeDraft(peer.id, current => withText(current, text));
    if (!peer.isGroup) return;
    const found = detectMention(text);
    if (found && found.at === answeredAt.current) return;
    answeredAt.current = undefined;
    setMention(found);
  };
  const hasText = draft.text.trim() !== '';
  const send = () => {
    if (!hasText) return;
    if (matchHardBlock(draft.text)) {
      showAlert('发送失败', '该消息含违规内容，无法发送');
      return;
    }
    onSend(messageOf(draft));
    clearDraft(peer.id);
    input.current?.focus();
  };

  return (
    <View style={styles.bar}>
      {draft.quote && (
        <QuoteBar
          quote={draft.quote}
          onClose={() => changeDraft(peer.id, ({ quote: _, ...rest }) => rest)}
        />
      )}
      <View style={styles.row}>
        <TextInput
          ref={input}
          accessibilityLabel="消息输入框"
          autoFocus={keyboard.hasKeys()}
          multiline
          value={draft.text}
          onChangeText={write}
          onKeyPress={event => {
            if (!keyboard.isSendKey(event)) return;
            event.preventDefault();
            send();
          }}
          style={styles.input}
        />
        {hasText && (
          <Button title="发送" size="small" containerStyle={styles.send} onPress={send} />
        )}
      </View>
      {mention && (
        <MentionMemberModal
          groupId={peer.id}
          searchText={mention.filter}
          onSelect={picked =>
            changeDraft(peer.id, current => withMentions(current, mention, picked))
          }
          onClose={() => {
            answeredAt.current = mention.at;
            setMention(null);
          }}
        />
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: { gap: spacing.space2, paddingHorizontal: spacing.space3 },
    row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.space2 },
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
    send: { borderRadius: radii.xl },
  });

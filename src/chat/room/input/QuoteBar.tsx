import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { withEmojiCharacters } from '../../../core/messages/content';
import type { MessageQuote } from '../../../core/messages/kinds';
import type { Peer } from '../../../im/messages/peer';
import { AppText, type AppTheme, IconButton, useThemedStyles } from '../../../ui';
import type { Room } from '../../roomContext';
import { isSelectable } from '../messageRules';
import { changeDraft } from './drafts';

interface Props {
  room: Room;
  quote: MessageQuote;
  /** The person has taken it away. */
  onClose(): void;
}

/** The message that is being answered, above the input. */
export function QuoteBar({ room, quote, onClose }: Props) {
  const styles = useThemedStyles(createStyles);
  const { peer, getMessages } = room;
  // Whoever takes a message back doesn't want it said again above an answer.
  const isTakenBack = getMessages().some(
    message => message.id === quote.id && !isSelectable(message),
  );
  useEffect(() => {
    if (isTakenBack) drop(peer);
  }, [isTakenBack, peer]);
  return (
    <View style={styles.bar}>
      <View style={styles.texts}>
        <AppText variant="footnote" tone="secondary" numberOfLines={1}>
          {quote.senderName}
        </AppText>
        <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
          {withEmojiCharacters(quote.content)}
        </AppText>
      </View>
      <IconButton
        icon="close"
        size={18}
        accessibilityLabel="取消引用"
        onPress={() => {
          drop(peer);
          onClose();
        }}
      />
    </View>
  );
}

const drop = ({ id }: Peer) => changeDraft(id, ({ quote: _, ...rest }) => rest);

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      borderLeftWidth: 3,
      borderLeftColor: colors.action.accent,
      borderRadius: radii.xs,
      backgroundColor: colors.background.subtle,
    },
    texts: { flex: 1, paddingHorizontal: spacing.space3, paddingVertical: spacing.space1 },
  });

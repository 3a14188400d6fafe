/** What stands inside a bubble: the quoted message, then the message itself. */
import { StyleSheet, View } from 'react-native';
import { parseProduct } from '../../core/messages/cards';
import { withEmojiCharacters } from '../../core/messages/content';
import { type MessageQuote, mapTypeToMsgType } from '../../core/messages/kinds';
import { formatSessionPreview } from '../../core/messages/preview';
import { summarizeMessage } from '../../core/messages/summary';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import type { DisplayMessage } from '../displayMessage';
import { Markdown } from './Markdown';
import { type LinkHandlers, MessageText } from './MessageText';

interface Props {
  message: DisplayMessage;
  links?: LinkHandlers;
}

export function BubbleContent({ message, links }: Props) {
  const { isMe, extra } = message;
  return (
    <>
      {extra?.quote && <Quote quote={extra.quote} isMine={isMe} />}
      <Content message={message} links={links} />
    </>
  );
}

function Content({ message, links }: Props) {
  const styles = useThemedStyles(createStyles);
  const { id, type, content } = message;
  // A table keeps how far it was scrolled, and the list uses bubbles again.
  if (type === 'markdown') return <Markdown key={id} source={content} links={links} />;
  const isText = type === 'text' && !parseProduct(content);
  return (
    <AppText style={styles.text}>
      {isText ? <MessageText text={content} links={links} /> : oneLineOf(message)}
    </AppText>
  );
}

/** As the conversation list says it, with what a quote says where that is nothing. */
function oneLineOf(message: DisplayMessage): string {
  const { type, content, extra, isMe } = message;
  const msgType = mapTypeToMsgType(type);
  const preview =
    type !== 'text' && formatSessionPreview({ content, msgType, extra, isMine: isMe });
  return preview || summarizeMessage(message);
}

function Quote({ quote, isMine }: { quote: MessageQuote; isMine: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.quote, isMine && styles.ownQuote]}>
      <AppText variant="subhead" numberOfLines={1} style={[styles.quoted, isMine && styles.own]}>
        {quote.senderName}
      </AppText>
      <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
        {withEmojiCharacters(summarizeMessage(quote))}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    text: { fontSize: 18, lineHeight: 26 },
    quote: {
      marginBottom: spacing.space2,
      paddingLeft: spacing.space2,
      borderLeftWidth: 3,
      borderLeftColor: colors.action.accent,
    },
    ownQuote: { borderLeftColor: colors.text.tertiary },
    quoted: { fontWeight: '600', color: colors.action.accent },
    own: { color: colors.text.tertiary },
  });

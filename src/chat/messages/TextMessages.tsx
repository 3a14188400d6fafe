/** The messages that are nothing but words. */
import { StyleSheet } from 'react-native';
import { mapTypeToMsgType } from '../../core/messages/kinds';
import { formatSessionPreview } from '../../core/messages/preview';
import { summarizeMessage } from '../../core/messages/summary';
import { AppText } from '../../ui';
import { Markdown } from './Markdown';
import { MessageText } from './MessageText';
import type { MessageViewProps } from './messageView';

export function TextMessage({ message, links }: MessageViewProps) {
  return (
    <AppText style={styles.text}>
      <MessageText text={message.content} links={links} />
    </AppText>
  );
}

export function MarkdownMessage({ message, links }: MessageViewProps) {
  // A table keeps how far it was scrolled, and the list uses bubbles again.
  return <Markdown key={message.id} source={message.content} links={links} />;
}

/** As the conversation list says it, with what a quote says where that is nothing. */
export function OneLineMessage({ message }: MessageViewProps) {
  const { type, content, extra, isMe } = message;
  const msgType = mapTypeToMsgType(type);
  const preview =
    type !== 'text' && formatSessionPreview({ content, msgType, extra, isMine: isMe });
  return <AppText style={styles.text}>{preview || summarizeMessage(message)}</AppText>;
}

const styles = StyleSheet.create({ text: { fontSize: 18, lineHeight: 26 } });

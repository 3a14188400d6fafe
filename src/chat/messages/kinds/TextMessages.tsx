/** The messages that are nothing but words. */
import { useMemo } from 'react';
import { StyleSheet } from 'react-native';
import {
  hasAnyEmojiMarker,
  hasBigEmojiMarker,
  withEmojiCharacters,
} from '../../../core/messages/content';
import { mapTypeToMsgType } from '../../../core/messages/kinds';
import { formatSessionPreview } from '../../../core/messages/preview';
import { summarizeMessage } from '../../../core/messages/summary';
import { Markdown } from '../../../media/markdown/Markdown';
import { MessageText } from '../../../media/markdown/MessageText';
import { device } from '../../../platform/system/device';
import { AppText } from '../../../ui';
import { LinkPreviewCard } from '../linkPreview/LinkPreviewCard';
import { previewAddressOf } from '../linkPreview/linkPreview';
import type { MessageViewProps } from '../messageView';

export function TextMessage(props: MessageViewProps) {
  const { content } = props.message;
  // An iPhone reads a text without the pictures in it.
  const hasUnreadPictures = device.os === 'ios' && hasAnyEmojiMarker(content);
  return (
    <>
      <AppText
        accessibilityLabel={hasUnreadPictures ? withEmojiCharacters(content) : undefined}
        style={[styles.text, hasBigEmojiMarker(content) && styles.aroundBigEmoji]}
      >
        <MessageText text={content} links={props.links} size={24} bigSize={64} />
      </AppText>
      <FirstLink {...props} />
    </>
  );
}

export function MarkdownMessage(props: MessageViewProps) {
  const { id, content } = props.message;
  return (
    <>
      {/* A table keeps how far it was scrolled, and the list uses bubbles again. */}
      <Markdown key={id} source={content} links={props.links} />
      <FirstLink {...props} />
    </>
  );
}

function FirstLink({ message: { content, isMe }, openMenu }: MessageViewProps) {
  const url = useMemo(() => previewAddressOf(content), [content]);
  return url !== null && <LinkPreviewCard url={url} isMe={isMe} onLongPress={openMenu} />;
}

/** As the conversation list says it, with what a quote says where that is nothing. */
export function OneLineMessage({ message }: MessageViewProps) {
  const { type, content, extra, isMe } = message;
  const msgType = mapTypeToMsgType(type);
  const preview = formatSessionPreview({ content, msgType, extra, isMine: isMe });
  return <AppText style={styles.text}>{preview || summarizeMessage(message)}</AppText>;
}

const styles = StyleSheet.create({
  text: { fontSize: 18, lineHeight: 26 },
  // A phone would cut the picture to the height of a line.
  aroundBigEmoji: { lineHeight: undefined },
});

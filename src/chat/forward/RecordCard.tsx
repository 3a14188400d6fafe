/** A merged record as a message: its first lines, and all of it after a tap. */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { parseMergeForward, readKeptText } from '../../core/messages/cards';
import { withEmojiCharacters } from '../../core/messages/content';
import { summarizeMessage } from '../../core/messages/summary';
import { pushRoute } from '../../core/navigation/navigation';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import type { MessageView, MessageViewProps } from '../messages/messageView';

export const recordView: MessageView = {
  Content: RecordCard,
  frame: 'bare',
  onOpen: ({ content }) =>
    pushRoute('MergeForwardDetail', { messages: parseMergeForward(content).messages }),
};

const SHOWN_LINES = 4;

function RecordCard({ message }: MessageViewProps) {
  const styles = useThemedStyles(createStyles);
  const { title, messages } = useMemo(() => parseMergeForward(message.content), [message.content]);
  return (
    <View style={styles.card}>
      <AppText variant="bodyMedium" numberOfLines={1}>
        {title}
      </AppText>
      {messages.slice(0, SHOWN_LINES).map(({ senderName, content }, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a record never changes
        <AppText key={place} variant="caption" tone="tertiary" numberOfLines={1}>
          <AppText variant="caption" style={styles.accent}>
            {senderName}:{' '}
          </AppText>
          {withEmojiCharacters(summarizeMessage(readKeptText(content)))}
        </AppText>
      ))}
      {messages.length > SHOWN_LINES && (
        <AppText variant="caption" style={styles.accent}>
          共 {messages.length} 条消息
        </AppText>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      gap: spacing.space1,
      width: 232,
      maxWidth: '100%',
      padding: spacing.space3,
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    accent: { fontWeight: '500', color: colors.action.accent },
  });

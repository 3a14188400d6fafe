import { StyleSheet, View } from 'react-native';
import { withEmojiCharacters } from '../../../core/messages/content';
import type { MessageQuote } from '../../../core/messages/kinds';
import { AppText, type AppTheme, IconButton, useThemedStyles } from '../../../ui';

/** The message that is being answered, above the input. */
export function QuoteBar({ quote, onClose }: { quote: MessageQuote; onClose(): void }) {
  const styles = useThemedStyles(createStyles);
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
      <IconButton icon="close" size={18} accessibilityLabel="取消引用" onPress={onClose} />
    </View>
  );
}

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

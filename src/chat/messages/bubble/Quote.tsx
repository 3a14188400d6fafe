import { StyleSheet, View } from 'react-native';
import { withEmojiCharacters } from '../../../core/messages/content';
import type { MessageQuote } from '../../../core/messages/kinds';
import { retellMessage } from '../../../core/messages/summary';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';

/** The message that is answered, above the answer. */
export function Quote({ quote, isMine }: { quote: MessageQuote; isMine: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.quote, isMine && styles.ownQuote]}>
      <AppText variant="subhead" numberOfLines={1} style={[styles.quoted, isMine && styles.own]}>
        {quote.senderName}
      </AppText>
      <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
        {withEmojiCharacters(retellMessage(quote))}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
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

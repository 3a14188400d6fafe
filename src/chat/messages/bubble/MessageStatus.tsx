import { useEffect, useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useFavoriteStore } from '../../../im/favorites/favoriteStore';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import type { DisplayMessage } from '../../displayMessage';

/** Most messages are sent sooner: a note that comes and goes would only make the list jump. */
const PATIENCE = 500;

interface Props {
  message: DisplayMessage;
  onRetry?(message: DisplayMessage): void;
}

/** What became of an own message, while it is anything but sent; a star once it is kept. */
export function MessageStatus({ message, onRetry }: Props) {
  const styles = useThemedStyles(createStyles);
  const isFavorited = useFavoriteStore(({ favoritedIds }) => message.id in favoritedIds);
  if (message.status === 'sent') {
    return (
      isFavorited && (
        <AppText variant="caption" accessibilityLabel="已收藏">
          ⭐
        </AppText>
      )
    );
  }
  if (message.status === 'sending') return <SendingNote since={message.timestamp} />;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="发送失败，重新发送"
      hitSlop={13}
      onPress={() => onRetry?.(message)}
      style={({ pressed }) => [styles.failed, pressed && styles.pressed]}
    >
      <AppText variant="caption" tone="inverse" style={styles.sign}>
        !
      </AppText>
    </Pressable>
  );
}

function SendingNote({ since }: { since: number }) {
  const [isSlow, setSlow] = useState(() => Date.now() - since > PATIENCE);
  useEffect(() => {
    // With a slow clock the moment of sending lies ahead.
    const waited = Math.max(0, Date.now() - since);
    const timer = setTimeout(() => setSlow(true), PATIENCE - waited);
    return () => clearTimeout(timer);
  }, [since]);
  if (!isSlow) return null;
  return (
    <AppText variant="caption" tone="tertiary">
      发送中...
    </AppText>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    failed: {
      width: 18,
      height: 18,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.full,
      backgroundColor: colors.status.danger,
    },
    pressed: { opacity: 0.6 },
    sign: { fontWeight: '700' },
  });

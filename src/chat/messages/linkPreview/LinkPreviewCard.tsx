import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Image, Pressable, StyleSheet, View } from 'react-native';
import { navigateToWebView } from '../../../core/navigation/navigation';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { palette } from '../../../ui/theme/theme';
import { linkPreviewQuery } from './linkPreview';

interface Props {
  url: string;
  isMe: boolean;
  onLongPress?(): void;
}

/** What a linked page is about. Nothing shows until that is known. */
export function LinkPreviewCard({ url, isMe, onLongPress }: Props) {
  const styles = useThemedStyles(createStyles);
  const { data: preview } = useQuery(linkPreviewQuery(url));
  const [failedPicture, setFailedPicture] = useState('');
  if (!preview) return null;
  const { title, description } = preview;
  const picture = preview.image || preview.logo;
  const hasPicture = picture !== '' && picture !== failedPicture;
  if (!title && !hasPicture) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title || url}
      onPress={() => navigateToWebView(url, title || undefined)}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.card, isMe && styles.own, pressed && styles.pressed]}
    >
      <View style={styles.texts}>
        {title !== '' && (
          <AppText variant="footnote" numberOfLines={1} style={styles.title}>
            {title}
          </AppText>
        )}
        {description !== '' && (
          <AppText variant="caption" tone="secondary" numberOfLines={2}>
            {description}
          </AppText>
        )}
        <AppText tone="tertiary" numberOfLines={1} style={styles.address}>
          {url}
        </AppText>
      </View>
      {hasPicture && (
        <Image
          source={{ uri: picture }}
          onError={() => setFailedPicture(picture)}
          style={[styles.picture, !preview.image && styles.logo]}
        />
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      marginTop: 6,
      padding: 10,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.default,
      borderRadius: radii.sm,
      backgroundColor: colors.background.subtle,
    },
    own: { backgroundColor: colors.surface.primary },
    pressed: { opacity: 0.8 },
    texts: { flexGrow: 1, flexShrink: 1, gap: 2 },
    title: { fontWeight: '600' },
    address: { fontSize: 11, lineHeight: 15 },
    picture: { width: 48, height: 48, borderRadius: radii.xs },
    // Most are drawn for white pages.
    logo: { backgroundColor: palette.white },
  });

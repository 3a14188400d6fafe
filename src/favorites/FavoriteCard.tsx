import { Pressable, StyleSheet, View } from 'react-native';
import { hasAnyEmojiMarker } from '../core/messages/content';
import { EmojiText } from '../media/emoji/EmojiText';
import { CachedImage } from '../media/views/CachedImage';
import { AppText, type AppTheme, startOf, useAppTheme, useThemedStyles } from '../ui';
import { useDescription } from '../ui/accessibility';
import { Icon, type IconName } from '../ui/icons/Icon';
import { openMenuByMouse } from '../ui/keysAndMouse';
import { type FavoriteItem, textOf, thumbnailOf } from './favoriteItem';

export interface FavoriteHandlers {
  onPress(item: FavoriteItem): void;
  onLongPress?(item: FavoriteItem): void;
}

const GLYPHS = new Map<string, IconName>([
  ['image', 'image-outline'],
  ['video', 'video-outline'],
  ['file', 'file-document-outline'],
  ['link', 'link-variant'],
  ['voice', 'volume-high'],
  ['location', 'map-marker-outline'],
  ['note', 'note-text-outline'],
  ['emoji', 'emoticon-outline'],
  ['miniprogram', 'apps'],
]);

/** More than two lines hold: a long text isn't laid out whole. */
const TITLE_LENGTH = 200;

export function FavoriteCard(props: FavoriteHandlers & { item: FavoriteItem }) {
  const { item, onPress, onLongPress } = props;
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const thumbnail = thumbnailOf(item);
  const title = item.displayTitle.slice(0, TITLE_LENGTH);
  const text = textOf(item);
  const described = useDescription(`${item.sourceLabel ?? ''} ${item.displayTime}`.trim());
  const openMenu = onLongPress && (() => onLongPress(item));
  const broken = (
    <View style={[styles.picture, styles.tile]}>
      <Icon name="image-broken-variant" size={20} color={colors.icon.secondary} />
    </View>
  );
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      {...described.of}
      onPress={() => onPress(item)}
      onLongPress={openMenu}
      {...(openMenu && openMenuByMouse(openMenu))}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={[styles.glyph, styles.tile]}>
        <Icon
          name={GLYPHS.get(item.contentType) ?? 'text'}
          size={20}
          color={colors.icon.secondary}
        />
      </View>
      <View style={styles.texts}>
        {thumbnail ? (
          <View accessibilityRole="image" accessibilityLabel="图片缩略图">
            <CachedImage
              uri={thumbnail}
              resizeMode="cover"
              style={styles.picture}
              fallback={broken}
            />
          </View>
        ) : (
          <AppText numberOfLines={2}>
            {hasAnyEmojiMarker(text) ? (
              <EmojiText text={startOf(text, 2)} size={18} bigSize={48} />
            ) : (
              title
            )}
          </AppText>
        )}
        <View style={styles.facts} {...described.text}>
          {!!item.sourceLabel && (
            <AppText variant="caption" tone="tertiary" numberOfLines={1} style={styles.source}>
              {item.sourceLabel}
            </AppText>
          )}
          <AppText variant="caption" tone="tertiary">
            {item.displayTime}
          </AppText>
        </View>
      </View>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      gap: spacing.space3,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    tile: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.background.subtle,
    },
    glyph: { width: 36, height: 36, borderRadius: radii.md },
    texts: { flex: 1, gap: spacing.space1 },
    picture: { width: 50, height: 50, borderRadius: radii.sm },
    facts: { flexDirection: 'row', gap: spacing.space2 },
    source: { maxWidth: 120 },
  });

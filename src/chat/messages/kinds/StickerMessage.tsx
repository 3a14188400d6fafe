import { useState } from 'react';
import { Image, type ImageStyle, Pressable, StyleSheet } from 'react-native';
import { isHttpUrl } from '../../../core/webAddress';
import { getEmojiImage } from '../../../media/emoji/pictures';
import { CachedImage } from '../../../media/views/CachedImage';
import { useAppTheme } from '../../../ui';
import { Overlay } from '../../../ui/overlays/Overlay';
import type { MessageViewProps } from '../messageView';

/** A large picture without a frame; a tap shows it larger still. */
export function StickerMessage({ message, openMenu }: MessageViewProps) {
  const { colors } = useAppTheme();
  const [enlargedId, setEnlargedId] = useState<string>();
  const close = () => setEnlargedId(undefined);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="贴图"
        onPress={() => setEnlargedId(message.id)}
        onLongPress={openMenu}
      >
        <Sticker content={message.content} style={styles.sticker} />
      </Pressable>
      <Overlay
        visible={enlargedId === message.id}
        title="贴图"
        onClose={close}
        style={{ backgroundColor: colors.overlay.strong }}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="关闭"
          onPress={close}
          style={styles.preview}
        >
          <Sticker content={message.content} style={styles.enlarged} />
        </Pressable>
      </Overlay>
    </>
  );
}

/** The content is a picture's address or an emoji's key. */
function Sticker({ content, style }: { content: string; style: ImageStyle }) {
  return isHttpUrl(content) ? (
    <CachedImage uri={content} style={style} />
  ) : (
    <Image source={getEmojiImage(content)} resizeMode="contain" style={style} />
  );
}

const styles = StyleSheet.create({
  sticker: { width: 200, height: 200, borderRadius: 8 },
  preview: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineWidth: 0 },
  enlarged: { width: '80%', height: '50%' },
});

/** One favourite, over the list. */
import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { openCardUrl } from '../core/navigation/navigation';
import type { FavoriteNote } from '../im/favorites/favoriteApi';
import { EmojiText } from '../media/emoji/EmojiText';
import { Markdown } from '../media/markdown/Markdown';
import { MediaPreview } from '../media/preview/MediaPreview';
import { usePlayback } from '../media/voice/usePlayback';
import { AppText, type AppTheme, Button, IconButton, LoadingSpinner, useThemedStyles } from '../ui';
import { subheading } from '../ui/accessibility';
import { Backdrop, Overlay } from '../ui/overlays/Overlay';
import { FavoriteNoteDialog } from './FavoriteNoteDialog';
import type { FavoriteItem } from './favoriteItem';
import { fetchNoteDetail, updateNoteItem } from './favoriteQueries';
import type { Detail } from './openFavorite';

export function FavoriteDetail({ detail, onClose }: { detail: Detail; onClose(): void }) {
  switch (detail.kind) {
    case 'media':
      return <MediaPreview visible items={[detail.media]} onClose={onClose} />;
    case 'note':
      return <NoteDetail item={detail.item} onClose={onClose} />;
    case 'voice':
      return (
        <Dialog title="[语音]" onClose={onClose}>
          {detail.url ? <VoicePlayView url={detail.url} /> : <AppText>语音文件不存在</AppText>}
          {detail.seconds > 0 && (
            <AppText variant="footnote" tone="tertiary">{`时长: ${detail.seconds}秒`}</AppText>
          )}
        </Dialog>
      );
    case 'text':
      return (
        <Dialog title={detail.title} onClose={onClose}>
          <AppText selectable>
            <EmojiText text={detail.text} size={32} bigSize={64} />
          </AppText>
        </Dialog>
      );
  }
}

function VoicePlayView({ url }: { url: string }) {
  const { isPlaying, toggle } = usePlayback(url);
  return <Button title={isPlaying ? '停止播放' : '点击播放语音'} onPress={toggle} />;
}

function NoteDetail({ item, onClose }: { item: FavoriteItem; onClose(): void }) {
  const [note, setNote] = useState<FavoriteNote>();
  const [isEditing, setIsEditing] = useState(false);
  useEffect(() => void fetchNoteDetail(item).then(setNote), [item]);

  async function save(edited: FavoriteNote) {
    await updateNoteItem(item.favoriteId, edited);
    setNote(edited);
  }
  function onLink(address: string) {
    // The browser would open behind the dialog.
    onClose();
    openCardUrl(address);
  }
  return (
    <Dialog
      title={note?.title ?? '笔记'}
      onClose={onClose}
      footer={
        note && <Button type="secondary" title="编辑笔记" onPress={() => setIsEditing(true)} />
      }
      above={
        isEditing && (
          <FavoriteNoteDialog note={note} onSave={save} onClose={() => setIsEditing(false)} />
        )
      }
    >
      {note ? <Markdown source={note.content || '(空)'} links={{ onLink }} /> : <LoadingSpinner />}
    </Dialog>
  );
}

interface DialogProps {
  title: string;
  onClose(): void;
  /** It scrolls. */
  children: ReactNode;
  footer?: ReactNode;
  /** A further dialog: an iPhone shows it only from inside the first. */
  above?: ReactNode;
}

function Dialog({ title, onClose, children, footer, above }: DialogProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Overlay visible title={title} onClose={onClose} style={styles.layer}>
      <View accessibilityViewIsModal style={styles.box}>
        <View style={styles.header}>
          <AppText variant="headline" numberOfLines={2} {...subheading} style={styles.title}>
            {title}
          </AppText>
          <IconButton icon="close" accessibilityLabel="关闭" onPress={onClose} />
        </View>
        <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
        {footer && <View style={styles.content}>{footer}</View>}
      </View>
      <Backdrop onPress={onClose} />
      {above}
    </Overlay>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space4 },
    box: {
      zIndex: 1,
      width: '100%',
      maxWidth: 360,
      maxHeight: '80%',
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      padding: spacing.space2,
      paddingLeft: spacing.space4,
    },
    title: { flex: 1 },
    content: { gap: spacing.space2, padding: spacing.space4, paddingTop: 0 },
  });

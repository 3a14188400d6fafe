import { useState } from 'react';
import { FlatList, Pressable, StyleSheet, View } from 'react-native';
import { rememberSession } from '../../auth/authStore';
import { logError } from '../../core/log';
import { wakeClassifier } from '../../media/moderation/demand';
import { detectMedia, isNsfwRejected, NSFW_REJECTED_MESSAGE } from '../../media/moderation/detect';
import { toJpeg } from '../../media/pick/jpeg';
import { pickPhotos } from '../../media/pick/pick';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import { describeUploadError, uploadChatFile } from '../../media/upload/upload';
import { CachedImage } from '../../media/views/CachedImage';
import { AppText, type AppTheme, confirm, showToast, useThemedStyles } from '../../ui';
import { openMenuByMouse } from '../../ui/keysAndMouse';
import { type SavedSticker, useStickerStore } from './stickerStore';

const COLUMNS = 4;

const PHOTO = 'image/jpeg';
/** Pixels, for the sharpest screens. */
const LONGEST = 800;

export function StickerGrid({ onPick }: { onPick(url: string): void }) {
  const stickers = useStickerStore(state => state.stickers);
  return (
    <FlatList
      data={[null, ...stickers]}
      numColumns={COLUMNS}
      keyExtractor={sticker => sticker?.id ?? 'add'}
      renderItem={({ item }) => (item ? <Sticker {...item} onPick={onPick} /> : <AddTile />)}
    />
  );
}

function Sticker({ id, url, onPick }: SavedSticker & { onPick(url: string): void }) {
  const styles = useThemedStyles(createStyles);
  const askToDelete = async () => {
    const answers = { confirmText: '删除', danger: true };
    if (await confirm('删除贴图', '确定要删除这个贴图吗？', answers)) {
      useStickerStore.getState().removeSticker(id);
    }
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="发送贴图"
      onPress={() => onPick(url)}
      onLongPress={askToDelete}
      {...openMenuByMouse(askToDelete)}
      style={styles.cell}
    >
      <CachedImage uri={url} style={styles.tile} />
    </Pressable>
  );
}

function AddTile() {
  const styles = useThemedStyles(createStyles);
  const [isBusy, setIsBusy] = useState(false);
  const add = async () => {
    wakeClassifier();
    const [photo] = await pickPhotos({ limit: 1 });
    if (!photo) return;
    setIsBusy(true);
    // Somebody else may have signed in by the time the picture is judged and up.
    const isSameSession = rememberSession();
    let { uri, mimeType: type = PHOTO } = photo;
    try {
      // As a chat would: of the smaller copy the classifier may think a little better.
      await detectMedia(uri, type);
      // Anything else may move, or have no background.
      if (type === PHOTO) uri = (await toJpeg(uri, { quality: 0.8, longest: LONGEST })).path;
      const { url } = await uploadChatFile({ uri, name: photo.fileName, type });
      if (isSameSession()) useStickerStore.getState().addSticker(url);
    } catch (error) {
      logError('Add sticker error:', error);
      if (isSameSession())
        showToast(isNsfwRejected(error) ? NSFW_REJECTED_MESSAGE : describeUploadError(error));
    }
    for (const copy of [photo.uri, uri]) void discardPickedCopy(copy);
    setIsBusy(false);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="添加贴图"
      disabled={isBusy}
      onPress={add}
      style={styles.cell}
    >
      <View style={[styles.tile, styles.addTile]}>
        <AppText variant="title2" tone="tertiary">
          {isBusy ? '...' : '+'}
        </AppText>
        <AppText variant="caption" tone="tertiary">
          添加
        </AppText>
      </View>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    cell: {
      width: `${100 / COLUMNS}%`,
      alignItems: 'center',
      paddingVertical: spacing.space2,
      outlineOffset: -2,
    },
    tile: { width: 72, height: 72, borderRadius: radii.md },
    addTile: {
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.border.strong,
    },
  });

import { useEffect, useEffectEvent } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSettingsStore } from '../../core/device/settings';
import { UNKNOWN_FILE_NAME } from '../../core/messages/content';
import { showAlert } from '../../platform/dialogs/alert';
import { FileCacheType } from '../../storage';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { useDescription } from '../../ui/accessibility';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { isCloudDocument, openKKFileView, previewFile } from '../filePreview/openPreview';
import { CachedImage } from './CachedImage';
import { FileIcon } from './FileIcon';
import { openFile } from './openFile';
import { ProgressBar } from './ProgressBar';
import { StatusText } from './StatusText';
import { shouldAutoDownload, type TransferState } from './transferState';
import { type AttachmentProps, useTransfer } from './useTransfer';

/** A file in a chat: a card, or the picture itself once a picture has been downloaded. */
export function FileMessage(props: AttachmentProps) {
  const { fileUrl, fileName, fileSize, mimeType, onLongPress } = props;
  const styles = useThemedStyles(createStyles);
  const isImage = mimeType?.startsWith('image/') ?? false;
  const transfer = useTransfer(props, isImage ? FileCacheType.IMAGE : FileCacheType.FILE);
  const { cache, facts, state, percent } = transfer;
  const name = fileName || UNKNOWN_FILE_NAME;
  const showsPicture = isImage && cache.isCached;
  const described = useDescription(!showsPicture && transfer.status.text);

  // The cache logs a failure, and the card shows it.
  const downloadQuietly = () => void cache.download().catch(() => {});
  const isDue = useSettingsStore(settings => shouldAutoDownload(facts, fileSize, settings));
  const onDue = useEffectEvent(downloadQuietly);
  useEffect(() => {
    if (isDue) onDue();
  }, [isDue]);

  async function open(): Promise<void> {
    const copy = await transfer.findCopy();
    if (!facts.isLocal && isCloudDocument(name)) {
      previewFile(fileUrl, name);
    } else if (copy && (facts.isLocal || facts.isExpired || isImage)) {
      await openFile(copy, mimeType, fileName);
    } else if (facts.isExpired) {
      return showAlert('文件已过期', '该文件已过期，无法预览');
    } else if (isImage || !fileUrl) {
      return transfer.download('文件下载失败，请稍后重试');
    } else {
      if (!copy) downloadQuietly();
      openKKFileView(fileUrl, { fileName });
    }
    props.onPress?.(copy ?? fileUrl);
  }

  const card = (
    <View style={styles.card}>
      <View style={styles.texts}>
        <AppText variant="callout" numberOfLines={1}>
          {name}
        </AppText>
        <StatusText {...transfer.status} {...described.text} />
      </View>
      <View style={state === 'uploading' && styles.dimmed}>
        <FileIcon mimeType={mimeType} fileName={fileName} />
        {cache.cacheResolved && <StateBadge state={state} />}
      </View>
      {percent !== undefined && <ProgressBar percent={percent} />}
    </View>
  );
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${showsPicture ? '打开图片' : '打开文件'} ${name}`}
      {...described.of}
      onPress={state === 'uploading' ? undefined : open}
      onLongPress={onLongPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      {showsPicture ? (
        <CachedImage
          uri={fileUrl}
          isSmall
          resizeMode="cover"
          style={styles.picture}
          fallback={card}
        />
      ) : (
        card
      )}
    </Pressable>
  );
}

const BADGES: Partial<Record<TransferState, [IconName, 'accent' | 'warning' | 'danger']>> = {
  expired: ['exclamation-thick', 'danger'],
  failed: ['refresh', 'warning'],
  evicted: ['exclamation-thick', 'warning'],
  remote: ['arrow-down', 'accent'],
};

function StateBadge({ state }: { state: TransferState }) {
  const styles = useThemedStyles(createStyles);
  const { colors } = useAppTheme();
  const badge = BADGES[state];
  if (!badge) return null;
  const [icon, role] = badge;
  const backgroundColor = role === 'accent' ? colors.action.accent : colors.status[role];
  return (
    <View style={[styles.badge, { backgroundColor }]}>
      <Icon name={icon} size={12} color={colors.icon.inverse} />
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      width: 240,
      maxWidth: '100%',
      padding: spacing.space3,
      overflow: 'hidden',
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
      backgroundColor: colors.chat.receivedBubble,
    },
    texts: { flex: 1, gap: spacing.space1 },
    dimmed: { opacity: 0.45 },
    badge: {
      position: 'absolute',
      right: 0,
      bottom: 0,
      padding: 2,
      borderWidth: 2,
      borderColor: colors.chat.receivedBubble,
      borderRadius: radii.full,
    },
    picture: { width: 120, height: 120, borderRadius: radii.md },
    pressed: { opacity: 0.9 },
  });

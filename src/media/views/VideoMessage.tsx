import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toMinutesAndSeconds } from '../../core/time/calendar';
import { FileCacheType } from '../../storage';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { useDescription } from '../../ui/accessibility';
import { Icon } from '../../ui/icons/Icon';
import { darkColors, immersiveColors } from '../../ui/theme/theme';
import type { MediaPreviewItem } from '../preview/previewItem';
import { VideoPlayerModal } from '../preview/VideoPlayerModal';
import { CachedImage } from './CachedImage';
import { ProgressBar } from './ProgressBar';
import { StatusText } from './StatusText';
import type { TransferState } from './transferState';
import { type AttachmentProps, useTransfer } from './useTransfer';

interface Props extends AttachmentProps {
  /** Seconds. */
  duration?: number;
  thumbnailUrl?: string;
  /** Takes the video that is ready to be played, in place of the bubble's own player. */
  onOpen?(video: MediaPreviewItem): void;
}

/** A video in a chat. It is never fetched unasked: one tap downloads it, the next one plays it. */
export function VideoMessage(props: Props) {
  const { fileUrl, fileName, fileSize, mimeType, duration, thumbnailUrl, timestamp } = props;
  const styles = useThemedStyles(createStyles);
  const { facts, state, percent, status, findCopy, download } = useTransfer(
    props,
    FileCacheType.VIDEO,
  );
  const described = useDescription(status.text);
  const [player, setPlayer] = useState<{ video: MediaPreviewItem; isOpen: boolean }>();
  const { onOpen = video => setPlayer({ video, isOpen: true }) } = props;

  async function open(): Promise<void> {
    const uri = await findCopy();
    if (uri) {
      const known = { name: fileName, size: fileSize, mimeType, duration, thumbnailUrl, timestamp };
      onOpen({ type: 'video', uri, remoteUrl: fileUrl, ...known });
      props.onPress?.(uri);
    } else if (!facts.isExpired) {
      download('视频下载失败，请稍后重试');
    }
  }

  const hasMark = state === 'here' || state === 'remote';
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${LABELS[state] ?? '下载视频'} ${fileName ?? ''}`}
        {...described.of}
        onPress={percent === undefined ? open : undefined}
        onLongPress={props.onLongPress}
        style={({ pressed }) => [styles.card, pressed && styles.pressed]}
      >
        <View style={styles.cover}>
          {thumbnailUrl && (
            <CachedImage uri={thumbnailUrl} resizeMode="cover" style={StyleSheet.absoluteFill} />
          )}
          <View style={[StyleSheet.absoluteFill, styles.veil]}>
            {hasMark ? (
              <View style={styles.mark}>
                <Icon
                  name={state === 'here' ? 'play' : 'arrow-down'}
                  size={28}
                  color={immersiveColors.background}
                />
              </View>
            ) : (
              <AppText variant="headline" style={{ color: ON_COVER[status.tone] }}>
                {status.text}
              </AppText>
            )}
          </View>
          {duration !== undefined && duration > 0 && (
            <AppText variant="caption" style={styles.length}>
              {toMinutesAndSeconds(duration)}
            </AppText>
          )}
          {percent !== undefined && <ProgressBar percent={percent} />}
        </View>
        <View style={styles.caption}>
          <AppText variant="subhead" numberOfLines={1}>
            {fileName}
          </AppText>
          <StatusText {...status} {...described.text} />
        </View>
      </Pressable>
      {player && (
        <VideoPlayerModal
          {...player.video}
          visible={player.isOpen}
          onClose={() => setPlayer({ ...player, isOpen: false })}
        />
      )}
    </>
  );
}

const LABELS: Partial<Record<TransferState, string>> = {
  here: '播放视频',
  uploading: '正在上传视频',
  waiting: '等待下载视频',
  downloading: '正在下载视频',
  expired: '已过期的视频',
};

/** The cover is dark in both themes. */
const ON_COVER = {
  ...darkColors.status,
  accent: immersiveColors.text,
  muted: immersiveColors.text,
};

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      width: 220,
      maxWidth: '100%',
      overflow: 'hidden',
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
      backgroundColor: colors.chat.receivedBubble,
    },
    cover: { aspectRatio: 16 / 9, backgroundColor: immersiveColors.surface },
    veil: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: immersiveColors.overlay,
    },
    mark: {
      padding: 10,
      borderRadius: radii.full,
      backgroundColor: immersiveColors.text,
      opacity: 0.9,
    },
    length: {
      position: 'absolute',
      right: spacing.space2,
      bottom: spacing.space2,
      paddingHorizontal: spacing.space1,
      borderRadius: radii.xs,
      backgroundColor: immersiveColors.overlay,
      color: immersiveColors.text,
    },
    caption: { paddingHorizontal: spacing.space3, paddingVertical: spacing.space2 },
    pressed: { opacity: 0.9 },
  });

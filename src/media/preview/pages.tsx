/** The two kinds of page in the preview. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Animated, Image, StyleSheet, View } from 'react-native';
import type { Size } from '../../platform/media/pictures.types';
import { allGestures } from '../../platform/screen/gestureStyle';
import { device } from '../../platform/system/device';
import { VideoView } from '../../platform/video/videoView';
import type { VideoControls } from '../../platform/video/videoView.types';
import { useShownUri } from '../../storage/fileCache/shownFiles';
import { useCachedPicture } from '../../storage/fileCache/useCachedPicture';
import { AppText } from '../../ui';
import { openMenuByMouse } from '../../ui/keysAndMouse';
import { immersiveColors, palette, radii, spacing } from '../../ui/theme/theme';
import { CachedImage } from '../views/CachedImage';
import { Detail, usePixels } from './Detail';
import { readingScaleOf } from './gesture';
import { copyOrAddressOf, type MediaPreviewItem } from './previewItem';
import { type PageRequests, usePageGestures } from './usePageGestures';

/** Of a video's height. Below lie its time line and the buttons beside that. */
const ABOVE_TIME_LINE = 0.8;
/** Across. Android's player has it in the middle of the picture. */
const PLAY_BUTTON = 80;

const MAY_BE_TRANSPARENT = /\.(png|webp|gif)\b/i;

interface PageProps {
  item: MediaPreviewItem;
  size: Size;
  isCurrent: boolean;
  requests: PageRequests;
}

export function PicturePage({ item, size, isCurrent, requests }: PageProps) {
  const { uri, hasFailed: isMissing, isFetching, onError } = useCachedPicture(item.uri);
  const hasFailed = isMissing && !isFetching;
  const [isLoaded, setLoaded] = useState(false);
  const picture = usePixels(isCurrent && isLoaded ? uri : undefined);
  const readingScale = readingScaleOf(picture, size);
  const page = { ...size, canZoom: true, readingScale, requests };
  const { handlers, transform, scale } = usePageGestures(page);
  return (
    <View
      role="img"
      aria-label="图片"
      aria-hidden={!isCurrent}
      aria-busy={!isLoaded && !hasFailed}
      style={[styles.area, size, allGestures]}
      {...handlers}
      {...openMenuByMouse(requests.openActions)}
    >
      <Animated.View style={[styles.picture, { transform }]}>
        {!isLoaded && item.thumbnailUrl && (
          <CachedImage uri={item.thumbnailUrl} style={styles.picture} />
        )}
        {picture.width > 0 && MAY_BE_TRANSPARENT.test(item.uri) && <Paper {...{ picture, size }} />}
        {uri && (
          <Image
            source={{ uri }}
            resizeMode="contain"
            style={styles.picture}
            fadeDuration={0}
            onLoad={() => setLoaded(true)}
            onError={onError}
          />
        )}
        {uri && isCurrent && isLoaded && <Detail {...{ uri, picture, size, scale }} />}
      </Animated.View>
      {hasFailed && <Failure text="图片加载失败" />}
      {!hasFailed && !isLoaded && <ActivityIndicator color={immersiveColors.text} />}
    </View>
  );
}

/** Logos, signatures and drawings would be black on black. It isn't quite white, since some logos are. */
function Paper({ picture, size }: { picture: Size; size: Size }) {
  const scale = Math.min(size.width / picture.width, size.height / picture.height);
  // A little smaller, or it would shine out around a dark picture.
  const [width, height] = [scale * picture.width - 2, scale * picture.height - 2];
  const place = { left: (size.width - width) / 2, top: (size.height - height) / 2, width, height };
  return <View style={[styles.paper, place]} />;
}

export function VideoPage({ item, size, isCurrent, requests }: PageProps) {
  const player = useRef<VideoControls>(null);
  // An iPhone's player gets every touch all the same, and has its own answer to a tap.
  const isCovered = device.os === 'android';
  const [source, setSource] = useState<string>();
  useEffect(() => void copyOrAddressOf(item.uri).then(setSource), [item.uri]);
  const uri = useShownUri(source, item);
  const [hasFailed, setFailed] = useState(false);
  const onError = useCallback(() => setFailed(true), []);
  const hasNoPicture = uri === null || hasFailed;
  const answersTap = ({ x, y }: { x: number; y: number }) => {
    if (hasNoPicture) return false;
    if (!isCovered) return true;
    const isOnButton = Math.hypot(x - size.width / 2, y - size.height / 2) < PLAY_BUTTON / 2;
    if (isOnButton) player.current?.toggle();
    return isOnButton;
  };
  const reach = ABOVE_TIME_LINE * size.height;
  const { handlers } = usePageGestures({ ...size, canZoom: false, requests, reach, answersTap });
  return (
    <View style={[styles.area, size]} {...(!isCovered && handlers)}>
      {uri && !hasFailed && (
        <VideoView ref={player} uri={uri} isPlaying={isCurrent} onError={onError} />
      )}
      {hasNoPicture && <Failure text="视频无法播放" />}
      {isCovered && (
        <View
          style={[styles.cover, { height: reach }, allGestures]}
          {...handlers}
          {...openMenuByMouse(requests.openActions)}
        />
      )}
    </View>
  );
}

const Failure = ({ text }: { text: string }) => (
  <AppText variant="callout" style={styles.failure}>
    {text}
  </AppText>
);

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create({
  area: { alignItems: 'center', justifyContent: 'center', userSelect: 'none' },
  picture: { ...FILL, pointerEvents: 'none' },
  paper: { position: 'absolute', backgroundColor: palette.neutral[100] },
  cover: { position: 'absolute', top: 0, left: 0, right: 0 },
  failure: {
    paddingHorizontal: spacing.space3,
    paddingVertical: spacing.space2,
    borderRadius: radii.md,
    backgroundColor: immersiveColors.overlay,
    color: immersiveColors.text,
  },
});

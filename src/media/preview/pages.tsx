/** The two kinds of page in the preview. */
import { useCallback, useState } from 'react';
import { ActivityIndicator, Animated, Image, StyleSheet, View } from 'react-native';
import { allGestures } from '../../platform/screen/gestureStyle';
import { device } from '../../platform/system/device';
import { VideoView } from '../../platform/video/videoView';
import { useShownUri } from '../../storage/fileCache/shownFiles';
import { useCachedPicture } from '../../storage/fileCache/useCachedPicture';
import { AppText } from '../../ui';
import { openMenuByMouse } from '../../ui/accessibility';
import { immersiveColors, radii, spacing } from '../../ui/theme/theme';
import { CachedImage } from '../views/CachedImage';
import { Detail } from './Detail';
import type { MediaPreviewItem } from './previewItem';
import { type PageRequests, usePageGestures } from './usePageGestures';

interface PageProps {
  item: MediaPreviewItem;
  size: { width: number; height: number };
  isCurrent: boolean;
  requests: PageRequests;
}

export function PicturePage({ item, size, isCurrent, requests }: PageProps) {
  const { handlers, transform, scale } = usePageGestures({ ...size, canZoom: true, requests });
  const { uri, hasFailed, onError } = useCachedPicture(item.uri);
  const [isLoaded, setLoaded] = useState(false);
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
        {uri && (
          <Image
            source={{ uri }}
            resizeMode="contain"
            style={styles.picture}
            onLoad={() => setLoaded(true)}
            onError={onError}
          />
        )}
        {uri && isCurrent && isLoaded && <Detail uri={uri} size={size} scale={scale} />}
      </Animated.View>
      {hasFailed && <Failure text="图片加载失败" />}
      {!hasFailed && !isLoaded && <ActivityIndicator color={immersiveColors.text} />}
    </View>
  );
}

export function VideoPage({ item, size, isCurrent, requests }: PageProps) {
  // An iPhone's player wants every tap; Android's has its controls at the bottom.
  const takesTaps = device.os === 'android';
  const { handlers } = usePageGestures({ ...size, canZoom: false, requests, takesTaps });
  const uri = useShownUri(item.uri, item);
  const [hasFailed, setFailed] = useState(false);
  const onError = useCallback(() => setFailed(true), []);
  return (
    <View style={[styles.area, size]} {...(!takesTaps && handlers)}>
      {uri && !hasFailed && <VideoView uri={uri} isPlaying={isCurrent} onError={onError} />}
      {(uri === null || hasFailed) && <Failure text="视频无法播放" />}
      {takesTaps && (
        <View
          style={[styles.aboveControls, allGestures]}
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
  aboveControls: { ...FILL, bottom: '20%' },
  failure: {
    paddingHorizontal: spacing.space3,
    paddingVertical: spacing.space2,
    borderRadius: radii.md,
    backgroundColor: immersiveColors.overlay,
    color: immersiveColors.text,
  },
});

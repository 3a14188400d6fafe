import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { twoDigits } from '../../../core/time/calendar';
import type { CircleMedia } from '../../../im/circle/records';
import { MediaPreview } from '../../../media/preview/MediaPreview';
import type { MediaPreviewItem } from '../../../media/preview/previewItem';
import { buildChatThumbnailUrl } from '../../../media/upload/thumbnailUrl';
import { CachedImage } from '../../../media/views/CachedImage';
import { type AppTheme, useThemedStyles } from '../../../ui';
import { VideoMarks } from '../VideoMarks';

const GAP = 4;

/** Three squares in a row. They show small renditions; only the preview loads the files themselves. */
export function MediaGrid({ media }: { media: readonly CircleMedia[] }) {
  const styles = useThemedStyles(createStyles);
  const [preview, setPreview] = useState<{ index: number; isOpen: boolean }>();
  return (
    <View style={styles.grid}>
      {media.map((item, index) => (
        <View key={item.url} style={styles.cell}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={item.isVideo ? '播放视频' : `查看图片 ${index + 1}`}
            style={styles.square}
            onPress={() => setPreview({ index, isOpen: true })}
          >
            <CachedImage uri={renditionOf(item)} resizeMode="cover" style={styles.picture} />
            {item.isVideo && <VideoMarks badge={item.duration ? lengthOf(item.duration) : ''} />}
          </Pressable>
        </View>
      ))}
      {preview && (
        <MediaPreview
          visible={preview.isOpen}
          initialIndex={preview.index}
          items={media.map(previewOf)}
          onClose={() => setPreview({ ...preview, isOpen: false })}
        />
      )}
    </View>
  );
}

const previewOf = (item: CircleMedia): MediaPreviewItem => ({
  type: item.isVideo ? 'video' : 'image',
  uri: item.url,
  thumbnailUrl: renditionOf(item),
  duration: item.duration,
});

const renditionOf = ({ url, coverUrl, isVideo }: CircleMedia) =>
  coverUrl ?? buildChatThumbnailUrl(url, isVideo ? 'video/*' : 'image/*', '') ?? url;

const lengthOf = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${twoDigits(Math.floor(seconds % 60))}`;

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -GAP / 2 },
    cell: { width: '33.3%', padding: GAP / 2 },
    square: {
      aspectRatio: 1,
      overflow: 'hidden',
      borderRadius: radii.sm,
      backgroundColor: colors.background.selected,
    },
    picture: { flex: 1 },
  });

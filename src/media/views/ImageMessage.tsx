import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { type ImageMessageItem, ImagePreview } from '../preview/ImagePreview';
import type { MediaPreviewProps } from '../preview/MediaPreview';
import { CachedImage } from './CachedImage';
import { ProgressBar } from './ProgressBar';
import { calculateImageThumbnailLayout } from './thumbnailLayout';

const CELL = { width: 100, height: 100, resizeMode: 'cover' } as const;

interface Props extends Pick<MediaPreviewProps, 'sourceMessage' | 'onLocateMessage'> {
  images: readonly ImageMessageItem[];
  /** From 0 to 1, while it is being uploaded. */
  uploadProgress?: number;
  /** A tap, in place of the preview of these pictures alone. */
  onOpen?(index: number): void;
  /** Told after either. */
  onImagePress?(index: number): void;
  onImageLongPress?(): void;
}

/** One picture in its own proportions, or several in a grid. */
export function ImageMessage(props: Props) {
  const { images, uploadProgress, onImagePress, onImageLongPress, sourceMessage } = props;
  const styles = useThemedStyles(createStyles);
  const [preview, setPreview] = useState<{ index: number; isOpen: boolean }>();
  const { onOpen = index => setPreview({ index, isOpen: true }) } = props;
  const isAlone = images.length === 1;
  return (
    <View style={styles.grid}>
      {images.map(({ uri, thumbnailUri, width, height }, index) => {
        const { resizeMode, ...box } = isAlone
          ? calculateImageThumbnailLayout(width, height)
          : CELL;
        return (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
            key={index}
            accessibilityRole="button"
            accessibilityLabel="查看图片"
            onPress={() => {
              onOpen(index);
              onImagePress?.(index);
            }}
            onLongPress={onImageLongPress}
            style={({ pressed }) => [
              styles.cell,
              box,
              isAlone && styles.alone,
              pressed && styles.pressed,
            ]}
          >
            <CachedImage
              key={thumbnailUri || uri}
              uri={uri}
              thumbnailUri={thumbnailUri}
              isSmall
              resizeMode={resizeMode}
              style={box}
              fallback={<Placeholder />}
            />
            {uploadProgress !== undefined && (
              <ProgressBar percent={Math.round(uploadProgress * 100)} />
            )}
          </Pressable>
        );
      })}
      {preview && (
        <ImagePreview
          visible={preview.isOpen}
          images={images}
          initialIndex={preview.index}
          sourceMessage={sourceMessage}
          onLocateMessage={props.onLocateMessage}
          onClose={() => setPreview({ ...preview, isOpen: false })}
        />
      )}
    </View>
  );
}

function Placeholder() {
  const { colors } = useAppTheme();
  return (
    <View role="img" aria-label="图片加载失败">
      <Icon name="image-outline" size={40} color={colors.icon.disabled} />
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space1, maxWidth: 210 },
    cell: {
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderRadius: radii.xs,
      backgroundColor: colors.background.selected,
    },
    alone: { borderRadius: radii.md },
    pressed: { opacity: 0.9 },
  });

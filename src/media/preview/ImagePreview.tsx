import { MediaPreview, type MediaPreviewProps } from './MediaPreview';

export interface ImageMessageItem {
  /** A remote address or a local file. */
  uri: string;
  thumbnailUri?: string;
  /** Pixels of the full picture. */
  width?: number;
  height?: number;
}

type Props = Omit<MediaPreviewProps, 'items'> & { images: readonly ImageMessageItem[] };

export function ImagePreview({ images, ...props }: Props) {
  const items = images.map(({ thumbnailUri, ...image }) => ({
    ...image,
    type: 'image' as const,
    thumbnailUrl: thumbnailUri,
  }));
  return <MediaPreview {...props} items={items} />;
}

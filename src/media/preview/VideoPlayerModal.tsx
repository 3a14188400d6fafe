import { MediaPreview } from './MediaPreview';
import type { MediaPreviewItem } from './previewItem';

type Props = Omit<MediaPreviewItem, 'type'> & { visible: boolean; onClose(): void };

export function VideoPlayerModal({ visible, onClose, ...video }: Props) {
  return <MediaPreview visible={visible} items={[{ ...video, type: 'video' }]} onClose={onClose} />;
}

import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { RefusedError } from '../../core/errors';
import { asNumber } from '../../core/read';
import { getMediaKind } from '../../media/filePreview/mediaKind';
import { previewFile } from '../../media/filePreview/openPreview';
import { MediaPreview } from '../../media/preview/MediaPreview';
import type { MediaPreviewItem } from '../../media/preview/previewItem';
import { useAction } from '../../ui';
import { cloudDocumentApi } from '../cloudDocumentApi';
import type { CloudNode } from '../records';

/** Pictures and videos open in `mediaPreview`, which the screen draws; other files online. */
export function useCloudFilePreview() {
  const navigation = useNavigation();
  const [items, setItems] = useState<MediaPreviewItem[]>([]);
  const open = useAction(locate, {
    failureTitle: '预览失败',
    failure: '无法预览该文件，请稍后重试',
    hasNotice: true,
    onDone({ uri, mimeType }, { name, fileSize }) {
      // Whoever has gone on meanwhile, as into a folder, is not led away from there.
      if (!navigation.isFocused()) return;
      const type = getMediaKind(mimeType, name);
      if (type && uri) setItems([{ type, uri, name, mimeType, size: asNumber(fileSize) }]);
      else previewFile(uri, name);
    },
  });
  return {
    openFileNode: open.run,
    mediaPreview: items.length > 0 && (
      <MediaPreview visible items={items} onClose={() => setItems([])} />
    ),
  };
}

async function locate(node: CloudNode) {
  const file = await cloudDocumentApi.getFilePreview(node.id).catch(error => {
    // Where the server only can't be reached, the node's own address may do.
    if (error instanceof RefusedError || !node.currentOssKey) throw error;
    return undefined;
  });
  return {
    uri: file?.downloadUrl ?? node.currentOssKey ?? '',
    mimeType: file?.mimeType ?? node.mimeType,
  };
}

import { useNavigation } from '@react-navigation/native';
import { pushRoute } from '../../core/navigation/navigation';
import { useCloudFilePreview } from '../files/useCloudFilePreview';
import type { CloudNode } from '../records';

/** What a press on a node does. The screen draws `mediaPreview`. */
export function useOpenNode() {
  const navigation = useNavigation();
  const { openFileNode, mediaPreview } = useCloudFilePreview();

  function openNode(node: CloudNode): void {
    const { id, spaceId, parentId, name, nodeType } = node;
    if (nodeType === 'FILE') void openFileNode(node);
    else if (nodeType === 'DOCUMENT') {
      navigation.navigate('CloudEditor', { nodeId: id, spaceId, parentId });
    } else pushRoute('CloudNodeList', { spaceId, parentId: id, title: name, mode: 'space' });
  }
  return { openNode, mediaPreview };
}

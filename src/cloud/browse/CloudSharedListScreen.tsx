import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Button, Empty, QueryList, Screen, SearchBar } from '../../ui';
import { useCloudShared } from '../queries';
import type { CloudNode } from '../records';
import { CloudNodeRow } from './CloudNodeRow';
import { useOpenNode } from './useOpenNode';

export function CloudSharedListScreen() {
  const navigation = useNavigation();
  const [keyword, setKeyword] = useState('');
  const nodes = useCloudShared({ keyword, pageSize: 30 });
  const { openNode } = useOpenNode();
  const open = (node: CloudNode) => {
    const { id: nodeId, nodeType, name, mimeType } = node;
    if (nodeType === 'FILE') navigation.navigate('CloudFilePreview', { nodeId, name, mimeType });
    else openNode(node);
  };

  return (
    <Screen safeArea={false}>
      <SearchBar
        clearLabel="清除"
        placeholder="搜索共享文件"
        value={keyword}
        onChangeText={setKeyword}
      />
      <QueryList
        query={nodes}
        search={keyword}
        keyOf={node => node.id}
        renderItem={node => <CloudNodeRow node={node} onPress={open} />}
        empty={<Empty title={keyword.trim() ? '未找到匹配的共享文件' : '暂无共享文件'} />}
        footer={
          nodes.hasNextPage ? (
            <Button title="加载更多" type="ghost" onPress={() => nodes.fetchNextPage()} />
          ) : undefined
        }
      />
    </Screen>
  );
}

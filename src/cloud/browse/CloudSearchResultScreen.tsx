import { CommonActions, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  BackButton,
  Empty,
  QueryList,
  Screen,
  ScreenHeader,
  SearchBar,
  SearchEmpty,
} from '../../ui';
import { useCloudSearch } from '../queries';
import { CloudNodeRow } from './CloudNodeRow';
import { useOpenNode } from './useOpenNode';

export function CloudSearchResultScreen(given: ScreenProps<'CloudSearchResult'>) {
  const navigation = useNavigation();
  const [keyword, setKeyword] = useState(given.keyword ?? '');
  // The assistant looks at the route that is open.
  useEffect(() => navigation.dispatch(CommonActions.setParams({ keyword })), [navigation, keyword]);
  return (
    <Screen safeArea={false}>
      <ScreenHeader title="搜索" left={<BackButton />} />
      <SearchBar
        accessibilityLabel="搜索"
        clearLabel="清除"
        placeholder="搜索云文档"
        value={keyword}
        onChangeText={setKeyword}
        autoFocus
      />
      {keyword.trim() ? (
        <Matches keyword={keyword} />
      ) : (
        <Empty title="输入关键词搜索文档、文件夹和文件" />
      )}
    </Screen>
  );
}

function Matches({ keyword }: { keyword: string }) {
  const matches = useCloudSearch({ keyword });
  const { openNode, mediaPreview } = useOpenNode();
  return (
    <>
      <QueryList
        query={matches}
        search={keyword}
        keyOf={node => node.id}
        renderItem={node => <CloudNodeRow node={node} onPress={openNode} />}
        empty={<SearchEmpty title="未找到匹配结果" />}
      />
      {mediaPreview}
    </>
  );
}

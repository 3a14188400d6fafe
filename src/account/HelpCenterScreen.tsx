import { useNavigation } from '@react-navigation/native';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet } from 'react-native';
import { articleApi } from '../auth/articleApi';
import { logError } from '../core/log';
import { showAlert } from '../platform/dialogs/alert';
import {
  type AppTheme,
  besideField,
  GroupedScreen,
  ListRow,
  LoadingState,
  NetworkError,
  RowSection,
  SearchBar,
  SearchEmpty,
  SettingsSection,
  useThemedStyles,
} from '../ui';
import { ContactServiceRow } from './ContactServiceRow';

export function HelpCenterScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const [search, setSearch] = useState('');
  const title = search.trim() || undefined;
  const articles = useQuery({
    queryKey: ['articles', 'help', { title }],
    queryFn: () => articleApi.getArticlePageByCatalog({ search: 'HELP', title }),
    placeholderData: keepPreviousData,
    retry: false,
  });

  useEffect(() => {
    if (!articles.error) return;
    logError('Fetch help questions error:', articles.error);
    showAlert('提示', '获取热门问题失败');
  }, [articles.error]);

  // What was found last stays when a later search fails.
  const [found, setFound] = useState(articles.data?.data);
  if (articles.data && articles.data.data !== found) setFound(articles.data.data);
  const askAgain = () => void articles.refetch();

  return (
    <GroupedScreen safeArea={false}>
      <SearchBar
        value={search}
        onChangeText={setSearch}
        onSubmitEditing={askAgain}
        placeholder="搜索帮助内容"
      />
      <ScrollView
        contentContainerStyle={styles.content}
        {...besideField}
        refreshControl={
          <RefreshControl
            refreshing={articles.isRefetching && !articles.isPlaceholderData}
            onRefresh={askAgain}
          />
        }
      >
        <RowSection title="帮助文章">
          {found?.map(({ id, title: name }) => (
            <ListRow
              key={id}
              title={name}
              onPress={() => navigation.navigate('ArticleDetail', { id })}
            />
          ))}
          {!found && articles.isFetching && <LoadingState text="加载中..." style={styles.note} />}
          {!found && !articles.isFetching && articles.isError && (
            <NetworkError onButtonPress={askAgain} />
          )}
          {found?.length === 0 && <SearchEmpty style={styles.note} />}
        </RowSection>
        <SettingsSection>
          <ContactServiceRow />
        </SettingsSection>
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    note: { minHeight: 160 },
  });

/** The favourites by type or by word, below whatever header the screen or the picker has. */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useFavoriteStore } from '../im/favorites/favoriteStore';
import {
  AppText,
  type AppTheme,
  Divider,
  Empty,
  QueryList,
  TabStrip,
  useThemedStyles,
} from '../ui';
import { FavoriteCard, type FavoriteHandlers } from './FavoriteCard';
import { FavoriteSearchInput } from './FavoriteSearchInput';
import { FAVORITE_GROUPS, inGroup } from './favoriteGroups';
import { type FavoriteItem, isOfUnknownMessage } from './favoriteItem';
import { favoriteSearchQuery, favoritesQuery } from './favoriteQueries';

export function FavoriteList(handlers: FavoriteHandlers) {
  const styles = useThemedStyles(createStyles);
  const [groupKey, setGroupKey] = useState('all');
  const [keyword, setKeyword] = useState('');
  const { list, loaded } = useLoadedFavorites(groupKey);
  const search = useQuery(favoriteSearchQuery(keyword));
  const counted = keyword ? (search.data ?? []) : loaded;
  const total = keyword ? search.data?.length : list.data?.pages.at(-1)?.total;

  const rows = {
    keyOf: ({ favoriteId }: FavoriteItem) => favoriteId,
    renderItem: (item: FavoriteItem) => <FavoriteCard item={item} {...handlers} />,
    separator: <Divider style={styles.line} />,
  };
  return (
    <>
      <FavoriteSearchInput onSearch={setKeyword} />
      <TabStrip
        active={groupKey}
        tabs={FAVORITE_GROUPS.map(tab => ({ ...tab, count: inGroup(counted, tab.key).length }))}
        onChange={key => {
          setGroupKey(key);
          setKeyword('');
        }}
      />
      {keyword ? (
        <QueryList
          key={`search ${keyword}`}
          query={search}
          {...rows}
          header={
            <AppText variant="footnote" tone="tertiary" numberOfLines={1} style={styles.heading}>
              {`搜索结果："${keyword}"`}
            </AppText>
          }
          empty={<Empty title="暂无收藏相关内容" />}
        />
      ) : (
        <QueryList
          key={groupKey}
          query={list}
          {...rows}
          arrange={items => inGroup(items, groupKey)}
          empty={list.hasNextPage ? <View /> : <Empty title="暂无收藏" />}
        />
      )}
      <View style={styles.footer}>
        <AppText variant="footnote" tone="tertiary" style={styles.total}>
          {total === undefined ? ' ' : `共 ${total} 条收藏`}
        </AppText>
      </View>
    </>
  );
}

/** More rows than any phone shows at once. */
const SCREENFUL = 15;

/** Tabs filter what has been loaded, so pages are loaded until this tab's rows fill the view. */
function useLoadedFavorites(groupKey: string) {
  const list = useInfiniteQuery(favoritesQuery);
  const { data, hasNextPage, fetchNextPage } = list;
  const loaded = useMemo(() => data?.pages.flatMap(page => page.data) ?? [], [data]);
  const isSettled = list.isSuccess && !list.isFetching;

  const needsMore = isSettled && hasNextPage && inGroup(loaded, groupKey).length < SCREENFUL;
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each page the question is new
  useEffect(() => {
    if (needsMore) void fetchNextPage();
  }, [needsMore, fetchNextPage, loaded]);

  // The whole list also tells what was deleted on another phone.
  const isWhole = isSettled && !hasNextPage;
  useEffect(() => {
    if (!isWhole || loaded.some(isOfUnknownMessage)) return;
    const kept = new Set(loaded.map(({ sourceId }) => Number(sourceId)));
    useFavoriteStore.getState().unmark(source => !kept.has(source));
  }, [isWhole, loaded]);

  return { list, loaded };
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    line: { marginLeft: 64 },
    heading: { paddingHorizontal: spacing.space4, paddingTop: spacing.space3 },
    footer: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: colors.border.default },
    total: { paddingVertical: spacing.space3, textAlign: 'center' },
  });

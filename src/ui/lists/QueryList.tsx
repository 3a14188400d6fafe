/** A list that a server gives: loading, failed, empty, pulled, old and more, the same everywhere. */
import type { InfiniteData, UseInfiniteQueryResult, UseQueryResult } from '@tanstack/react-query';
import { type ComponentProps, type ReactElement, useMemo } from 'react';
import { FlatList, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { QueryFallback } from '../states/QueryView';
import { paging } from './paging';
import { usePull } from './usePull';
import { useSearchedList } from './useSearchedList';

type Pages<Item> = InfiniteData<{ data: readonly Item[] }>;

interface Props<Item> {
  /** Of a `pagedQuery`, or a plain query whose data is the whole list. */
  query: UseInfiniteQueryResult<Pages<Item>> | UseQueryResult<readonly Item[]>;
  keyOf(item: Item): string;
  renderItem(item: Item, index: number): ReactElement;
  /** In place of the items when there are none. */
  empty: ReactElement;
  /** In place of the spinner: skeletons in the shape of the rows. */
  loading?: ReactElement;
  failure?: ComponentProps<typeof QueryFallback>['failure'];
  /** Both scroll with the list. */
  header?: ReactElement;
  footer?: ReactElement;
  separator?: ReactElement;
  /** What has been typed to narrow the list. */
  search?: string;
  /** Filters or orders what has been loaded. */
  arrange?(items: Item[]): readonly Item[];
  onScroll?: ComponentProps<typeof FlatList>['onScroll'];
  numColumns?: number;
  contentStyle?: StyleProp<ViewStyle>;
}

export function QueryList<Item>(props: Props<Item>) {
  const { query, keyOf, renderItem, arrange, separator } = props;
  const paged = 'fetchNextPage' in query ? query : undefined;
  const pull = usePull(query);
  useRefetchOnFocus(query);
  const items = useMemo(() => {
    const loaded = itemsOf<Item>(query.data);
    // The pages shift when something new comes between one and the next.
    const distinct = [...new Map(loaded.map(item => [keyOf(item), item])).values()];
    return arrange?.(distinct) ?? distinct;
  }, [query.data, keyOf, arrange]);

  return (
    <FlatList
      {...useSearchedList(props.search)}
      data={items}
      keyExtractor={keyOf}
      renderItem={({ item, index }) => renderItem(item, index)}
      numColumns={props.numColumns}
      initialNumToRender={20}
      onScroll={props.onScroll}
      // Rows keep their own length, by which `paging` sees that they don't fill the screen.
      contentContainerStyle={[items.length === 0 && styles.blank, props.contentStyle]}
      {...pull}
      {...paging(paged, props.footer)}
      ItemSeparatorComponent={separator}
      ListHeaderComponent={props.header}
      ListEmptyComponent={
        // What an earlier question was answered may still stand there.
        query.isSuccess && !query.isPlaceholderData ? (
          props.empty
        ) : (
          <QueryFallback query={query} loading={props.loading} failure={props.failure} />
        )
      }
    />
  );
}

const itemsOf = <Item,>(data: Pages<Item> | readonly Item[] = []): readonly Item[] =>
  'pages' in data ? data.pages.flatMap(page => page.data) : data;

const styles = StyleSheet.create({ blank: { flexGrow: 1 } });

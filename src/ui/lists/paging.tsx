import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import type { ReactElement } from 'react';
import { Dimensions, StyleSheet } from 'react-native';
import { LoadFailure } from '../states/LoadFailure';
import { LoadingSpinner } from '../states/Loading';

/** The properties of a list that fetches a paged query's next page when its end comes near. */
export function paging(paged: UseInfiniteQueryResult | undefined, footer?: ReactElement) {
  const { isRefetching, isFetchingNextPage } = paged ?? {};
  // Both callbacks may tell the end before this is drawn anew.
  let isAsked = false;
  const loadMore = async () => {
    if (!paged?.hasNextPage || isFetchingNextPage || isAsked) return;
    isAsked = true;
    // A list tells its end once. What is being refreshed comes first, or one would cancel the other.
    if (isRefetching) await paged.refetch({ cancelRefetch: false });
    await paged.fetchNextPage();
  };
  // After a failure only the button asks again: the footer's change would do so for ever.
  const onEndReached = paged?.isFetchNextPageError ? undefined : loadMore;
  return {
    onEndReachedThreshold: 0.5,
    onEndReached,
    // On a tablet a page may not fill the screen. Nobody can scroll to its end then, and the list is
    // not sure to tell it.
    onContentSizeChange(_width: number, height: number) {
      if (height > 0 && height < Dimensions.get('window').height) void onEndReached?.();
    },
    ListFooterComponent: isFetchingNextPage ? (
      <LoadingSpinner style={styles.more} />
    ) : paged?.isFetchNextPageError ? (
      <LoadFailure onRetry={loadMore} />
    ) : (
      footer
    ),
  };
}

const styles = StyleSheet.create({ more: { minHeight: 56 } });

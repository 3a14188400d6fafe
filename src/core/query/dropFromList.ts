import type { InfiniteData, QueryKey } from '@tanstack/react-query';
import { queryClient } from './queryClient';

/**
 * Takes what the server has deleted off a cached list. Until the others have come again, it could be
 * deleted once more, and that is refused.
 */
export const dropFromList = <Item>(queryKey: QueryKey, isGone: (item: Item) => boolean) =>
  queryClient.setQueryData<Item[]>(queryKey, items => items?.filter(item => !isGone(item)));

/** The same for a `pagedQuery`. The server's pages have moved up: they have to be asked for again. */
export const dropFromPages = <Item>(queryKey: QueryKey, isGone: (item: Item) => boolean) =>
  queryClient.setQueryData<InfiniteData<{ data: Item[] }>>(
    queryKey,
    held =>
      held && {
        ...held,
        pages: held.pages.map(page => ({ ...page, data: page.data.filter(it => !isGone(it)) })),
      },
  );

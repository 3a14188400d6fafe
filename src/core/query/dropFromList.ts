import type { QueryKey } from '@tanstack/react-query';
import { queryClient } from './queryClient';

/**
 * Takes what the server has deleted off a cached list. Until the others have come again, it could be
 * deleted once more, and that is refused.
 */
export const dropFromList = <Item>(queryKey: QueryKey, isGone: (item: Item) => boolean) =>
  queryClient.setQueryData<Item[]>(queryKey, items => items?.filter(item => !isGone(item)));

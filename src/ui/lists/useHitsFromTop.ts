import { useEffect, useRef } from 'react';
import type { FlatList } from 'react-native';

/**
 * For the list that a search narrows. It would stay as far down as it was scrolled, and of many hits
 * show only the last.
 */
export function useHitsFromTop<List extends Pick<FlatList, 'getScrollResponder'> = FlatList>(
  search?: string,
) {
  const list = useRef<List>(null);
  useEffect(() => {
    if (search) list.current?.getScrollResponder()?.scrollTo({ y: 0, animated: false });
  }, [search]);
  return list;
}

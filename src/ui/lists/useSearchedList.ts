import { useEffect, useRef } from 'react';
import type { FlatList } from 'react-native';
import { besideField } from './besideField';

/**
 * The properties of a list that a search narrows. It would stay as far down as it was scrolled, and of
 * many hits show only the last.
 */
export function useSearchedList<List extends Pick<FlatList, 'getScrollResponder'> = FlatList>(
  search?: string,
) {
  const ref = useRef<List>(null);
  useEffect(() => {
    if (search) ref.current?.getScrollResponder()?.scrollTo({ y: 0, animated: false });
  }, [search]);
  return { ref, ...besideField };
}

/** The two searches of the search screen. */
import { findHits, findSuggestions, type SearchRequest } from './findHits';
import { useHits } from './useHits';

export const useSearch = (request: SearchRequest) =>
  useHits(['results', request], page => findHits(request, page));

export function useSuggestions(keyword: string) {
  const { data } = useHits(['suggestions', keyword], async () => ({
    data: keyword ? await findSuggestions(keyword) : [],
    hasMore: false,
  }));
  return data?.pages[0]?.data ?? [];
}

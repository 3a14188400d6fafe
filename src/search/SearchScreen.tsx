/** Everything on this device, as one types. */
import { useCallback, useMemo, useState } from 'react';
import type { ScreenProps } from '../core/navigation/routes';
import { useSettled } from '../core/query/useSettled';
import { AboveKeyboard, Screen, TabStrip } from '../ui';
import {
  CATEGORIES,
  listsWithoutKeyword,
  type SearchCategory,
  type SearchFilters,
} from './categories';
import { FilterBar } from './FilterBar';
import { SearchField } from './SearchField';
import { SearchResults } from './SearchResults';
import { SuggestionPanel } from './SuggestionPanel';
import { useSuggestions } from './useSearch';

export function SearchScreen(params: ScreenProps<'Search'>) {
  const { sessionId, sessionName = '', isGroup = false, initialCategory = 'all' } = params;
  const scope = useMemo(
    () => (sessionId ? { sessionId, sessionName, isGroup } : undefined),
    [sessionId, sessionName, isGroup],
  );
  const [text, setText] = useState('');
  const [submitted, setSubmitted] = useState<string>();
  const [category, setCategory] = useState(initialCategory);
  const [filters, setFilters] = useState<SearchFilters>({});
  const selectCategory = useCallback((selected: SearchCategory) => {
    setCategory(selected);
    setFilters({});
  }, []);

  const typed = text.trim();
  const settled = useSettled(typed);
  // Neither an emptied field nor the search key waits for the pause.
  const keyword = typed === '' || submitted === typed ? typed : settled;
  const suggestions = useSuggestions(typed);
  const isSuggesting = submitted === undefined && typed !== '' && suggestions.length > 0;

  return (
    <Screen safeArea={false}>
      <SearchField
        value={text}
        onChangeText={edited => {
          setText(edited);
          setSubmitted(undefined);
        }}
        onSubmitEditing={() => setSubmitted(typed)}
      />
      <AboveKeyboard>
        {isSuggesting ? (
          <SuggestionPanel suggestions={suggestions} keyword={typed} />
        ) : (
          <>
            <TabStrip active={category} tabs={CATEGORIES} onChange={selectCategory} />
            <FilterBar category={category} filters={filters} onChange={setFilters} />
          </>
        )}
        {(keyword !== '' || listsWithoutKeyword(category)) && (
          <SearchResults
            key={category}
            keyword={keyword}
            category={category}
            filters={filters}
            scope={scope}
            isHidden={isSuggesting}
            onCategorySelect={selectCategory}
          />
        )}
      </AboveKeyboard>
    </Screen>
  );
}

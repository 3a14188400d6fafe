import { memo, type ReactElement, type ReactNode, useMemo, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useSearchedList } from '../ui';
import { useTextScale } from '../ui/text/useTextScale';
import { AlphabetIndex } from './AlphabetIndex';
import { LetterRow } from './PersonRow';
import type { Person } from './person';
import { findContacts, placeRows, toContacts, toRows } from './sections';

interface Props<Item> {
  people: readonly Item[];
  /** Leaves those whose name or its reading holds this text. */
  search?: string;
  /** As a rule a `PersonRow`. The height is given, so that the list can jump to any row. */
  renderPerson(person: Item, height: number | undefined): ReactElement;
  /** Scrolls with the list, and makes way for what a search finds. */
  header?: ReactNode;
  /** In place of the rows when there are none. */
  empty: ReactElement;
  isRefreshing?: boolean;
  onRefresh?(): void;
}

/** People under their letters, and the letters at the side to jump to. */
export function PersonList<Item extends Person>(props: Props<Item>) {
  const {
    people,
    search = '',
    renderPerson,
    header,
    empty,
    isRefreshing = false,
    onRefresh,
  } = props;
  const isSearching = search.trim() !== '';
  const contacts = toContacts(people);
  const rows = useMemo(() => toRows(findContacts(contacts, search)), [contacts, search]);
  const scale = useTextScale();
  const [headerHeight, setHeaderHeight] = useState(0);
  const { places, letters } = useMemo(
    () => placeRows(rows, { headerHeight, scale }),
    [rows, headerHeight, scale],
  );
  const list = useSearchedList(search);
  const [selectedLetter, setSelectedLetter] = useState<string>();

  const jumpTo = (letter: string) => {
    setSelectedLetter(letter);
    const index = letters.get(letter);
    if (index !== undefined) list.ref.current?.scrollToIndex({ index, animated: false });
  };

  return (
    <View style={styles.fill}>
      <FlatList
        {...list}
        data={rows}
        keyExtractor={row => ('letter' in row ? row.letter : row.contact.person.userId)}
        renderItem={({ item, index }) => {
          const height = places[index]?.length;
          return 'letter' in item ? (
            <LetterRow letter={item.letter} height={height} />
          ) : (
            <DrawnOnce person={item.contact.person} height={height} draw={renderPerson} />
          );
        }}
        getItemLayout={(_, index) => places[index] ?? { index, length: 0, offset: 0 }}
        // The header counts as the first one.
        stickyHeaderIndices={Array.from(letters.values(), index => index + 1)}
        initialNumToRender={20}
        onScrollBeginDrag={() => {
          list.onScrollBeginDrag();
          setSelectedLetter(undefined);
        }}
        contentContainerStyle={styles.content}
        refreshing={isRefreshing}
        onRefresh={onRefresh}
        ListHeaderComponent={
          <View
            onLayout={({ nativeEvent: { layout } }) => {
              // In a browser a tab that is left has no size, and all rows would be placed anew.
              if (layout.width > 0) setHeaderHeight(layout.height);
            }}
          >
            {!isSearching && header}
          </View>
        }
        ListEmptyComponent={empty}
      />
      {!isSearching && letters.size > 1 && (
        <AlphabetIndex
          letters={[...letters.keys()]}
          selectedLetter={selectedLetter}
          onLetterPress={jumpTo}
          onLetterSlide={jumpTo}
        />
      )}
    </View>
  );
}

/**
 * A finger on the letters draws the list anew with each of them, and a browser does so whenever it
 * adds rows.
 */
const DrawnOnce = memo(function DrawnOnce(props: {
  person: unknown;
  height?: number;
  draw(person: unknown, height?: number): ReactElement;
}) {
  return props.draw(props.person, props.height);
});

const styles = StyleSheet.create({
  // Above a keyboard there may be less room than the letters take.
  fill: { flex: 1, overflow: 'hidden' },
  content: { flexGrow: 1 },
});

import { type ReactElement, type ReactNode, useMemo, useRef, useState } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import { AlphabetIndex } from './AlphabetIndex';
import { ContactItem, LetterItem } from './ContactRows';
import { type ContactRow, placeRows } from './contacts';

interface Props {
  rows: readonly ContactRow[];
  onOpen(userId: string): void;
  /** Scrolls with the list. */
  header: ReactNode;
  /** In place of the rows when there are none. */
  empty: ReactElement;
  hasIndex: boolean;
  isRefreshing: boolean;
  onRefresh(): void;
}

/** People under their letters, and the letters at the side to jump to. */
export function ContactList({ rows, onOpen, header, empty, hasIndex, ...refresh }: Props) {
  const { fontScale } = useWindowDimensions();
  const [headerHeight, setHeaderHeight] = useState(0);
  const { places, letters } = useMemo(
    () => placeRows(rows, { headerHeight, scale: Math.max(1, fontScale) }),
    [rows, headerHeight, fontScale],
  );
  const list = useRef<FlatList<ContactRow>>(null);
  const [selectedLetter, setSelectedLetter] = useState<string>();

  const jumpTo = (letter: string) => {
    setSelectedLetter(letter);
    const index = letters.get(letter);
    if (index !== undefined) list.current?.scrollToIndex({ index, animated: false });
  };

  return (
    <View style={styles.fill}>
      <FlatList
        ref={list}
        data={rows}
        keyExtractor={row => ('letter' in row ? row.letter : row.contact.friend.userId)}
        renderItem={({ item, index }) => {
          const height = places[index]?.length;
          return 'letter' in item ? (
            <LetterItem letter={item.letter} height={height} />
          ) : (
            <ContactItem contact={item.contact} height={height} onOpen={onOpen} />
          );
        }}
        getItemLayout={(_, index) => places[index] ?? { index, length: 0, offset: 0 }}
        // The header counts as the first one.
        stickyHeaderIndices={Array.from(letters.values(), index => index + 1)}
        initialNumToRender={20}
        onScrollBeginDrag={() => setSelectedLetter(undefined)}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.content}
        refreshing={refresh.isRefreshing}
        onRefresh={refresh.onRefresh}
        ListHeaderComponent={
          <View onLayout={event => setHeaderHeight(event.nativeEvent.layout.height)}>{header}</View>
        }
        ListEmptyComponent={empty}
      />
      {hasIndex && letters.size > 1 && (
        <AlphabetIndex
          letters={[...letters.keys()]}
          selectedLetter={selectedLetter}
          onSelect={jumpTo}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, content: { flexGrow: 1 } });

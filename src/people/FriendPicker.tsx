import { type ReactElement, type ReactNode, useMemo, useState } from 'react';
import { NetworkError, SearchBar, SearchEmpty, useNewest } from '../ui';
import { PersonList } from './PersonList';
import { PersonRow, PersonSkeleton } from './PersonRow';
import { type Person, useFriendPeople } from './person';
import { useFreshFriends } from './useFreshFriends';

interface Props {
  /** In the order in which they were ticked. */
  selected: readonly Person[];
  onChange(selected: Person[]): void;
  /** Ticked for good: they are in already. */
  lockedIds?: readonly string[];
  /** Says why, beside each of them. */
  lockedLabel?: string;
  /** Not offered at all. */
  hiddenIds?: readonly string[];
  /** What a screen reader says before each name. */
  spokenBefore?: string;
  /** Scrolls with the list, and makes way for what a search finds. */
  header?: ReactNode;
  /** When there is nobody to pick. */
  empty: ReactElement;
  /** While there may still be somebody. */
  loading?: ReactElement;
}

/**
 * A search field above the user's friends under their letters. It brings them up to date; the screen
 * adds its header and its button.
 */
export function FriendPicker(props: Props) {
  const { selected, onChange, lockedIds, hiddenIds } = props;
  const people = useFriendPeople();
  const { state, refresh } = useFreshFriends();
  const empty = {
    loading: props.loading ?? <PersonSkeleton />,
    failed: <NetworkError onButtonPress={refresh} />,
    loaded: props.empty,
  }[state];
  const [search, setSearch] = useState('');
  const offered = useMemo(
    () => (hiddenIds ? people.filter(({ userId }) => !hiddenIds.includes(userId)) : people),
    [people, hiddenIds],
  );
  const locked = new Set(lockedIds);
  const ticked = new Set(selected.map(it => it.userId));

  const press = useNewest((person: Person) => {
    if (ticked.has(person.userId)) onChange(selected.filter(it => it.userId !== person.userId));
    else onChange([...selected, person]);
  });

  return (
    <>
      <SearchBar value={search} onChangeText={setSearch} placeholder="搜索好友" />
      <PersonList
        people={offered}
        search={search}
        header={props.header}
        empty={offered.length > 0 ? <SearchEmpty title="未找到联系人" /> : empty}
        renderPerson={(person, height) => (
          <PersonRow
            person={person}
            spokenBefore={props.spokenBefore}
            height={height}
            checked={ticked.has(person.userId) || locked.has(person.userId)}
            disabled={locked.has(person.userId)}
            trailing={locked.has(person.userId) && props.lockedLabel}
            onPress={press}
          />
        )}
      />
    </>
  );
}

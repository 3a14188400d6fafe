import { useMemo, useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { compareNames } from '../../people/order';
import { PersonRow } from '../../people/PersonRow';
import { joinSyllables, toPinyin } from '../../people/pinyin';
import { showAlert } from '../../platform/dialogs/alert';
import type { PhoneContact } from '../../platform/privacy/addressBook.types';
import { LoadingState, SearchBar, SearchEmpty, useIsOpen, useSearchedList } from '../../ui';
import { ApplyDialog } from '../ApplyDialog';
import { lookUpContact } from './phoneContacts';

export function PhoneContactList({ contacts }: { contacts: readonly PhoneContact[] }) {
  const isOpen = useIsOpen();
  const [search, setSearch] = useState('');
  const [soughtPhone, setSoughtPhone] = useState<string>();
  const [found, setFound] = useState({ userId: '', name: '' });
  const [isApplying, setIsApplying] = useState(false);

  const rows = useMemo(() => inOrder(contacts), [contacts]);
  const query = search.trim().toLowerCase();
  const syllables = joinSyllables(search);
  const shown = rows.filter(
    ({ name, pinyin, phone }) =>
      pinyin.includes(syllables) || [name.toLowerCase(), phone].some(text => text.includes(query)),
  );

  async function lookUp(contact: PhoneContact): Promise<void> {
    // A second answer would change the person below a dialog that is already open.
    if (soughtPhone !== undefined) return;
    setSoughtPhone(contact.phone);
    const answer = await lookUpContact(contact);
    setSoughtPhone(undefined);
    if (!isOpen()) return;
    if (typeof answer === 'string') return showAlert('提示', answer);
    setFound(answer);
    setIsApplying(true);
  }

  return (
    <>
      <SearchBar value={search} onChangeText={setSearch} placeholder="搜索联系人" />
      <FlatList
        {...useSearchedList(search)}
        data={shown}
        renderItem={({ item }) => (
          <PersonRow
            person={{ name: item.name, detail: item.phone }}
            trailing={item.phone === soughtPhone && <LoadingState />}
            onPress={() => lookUp(item)}
          />
        )}
        initialNumToRender={20}
        contentContainerStyle={styles.content}
        ListEmptyComponent={<SearchEmpty title="未找到匹配的联系人" />}
      />
      <ApplyDialog visible={isApplying} person={found} onClose={() => setIsApplying(false)} />
    </>
  );
}

/** By how the names are read; who has none comes first. */
const inOrder = (contacts: readonly PhoneContact[]) =>
  contacts
    .map(({ name, phone }, place) => ({
      key: String(place),
      name: name || '未知联系人',
      pinyin: toPinyin(name),
      phone,
    }))
    .sort((one, other) => compareNames(one.pinyin, other.pinyin));

const styles = StyleSheet.create({ content: { flexGrow: 1 } });

import { type ComponentRef, useEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { SearchBar } from '../ui';

const PAUSE = 500;

/** Reports the trimmed text after a pause in typing, and an emptied field at once. */
export function FavoriteSearchInput({ onSearch }: { onSearch(keyword: string): void }) {
  const [text, setText] = useState('');
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function edit(edited: string) {
    setText(edited);
    clearTimeout(timer.current);
    if (edited) {
      timer.current = setTimeout(() => onSearch(edited.trim()), PAUSE);
    } else {
      onSearch('');
      field.current?.focus();
    }
  }
  return <SearchBar ref={field} placeholder="搜索收藏内容..." value={text} onChangeText={edit} />;
}

import { type ComponentProps, useState } from 'react';
import { SearchInput } from '../controls/SearchInput';

interface SearchBarProps extends Omit<ComponentProps<typeof SearchInput>, 'value' | 'clearLabel'> {
  /** Without it the bar keeps its own text. */
  value?: string;
  showClearButton?: boolean;
  /** The search key was pressed. */
  onSubmit?(text: string): void;
}

/** A search field that can do without an owner of its text. */
export function SearchBar({
  value,
  showClearButton = true,
  onChangeText,
  onSubmit,
  ...rest
}: SearchBarProps) {
  const [typed, setTyped] = useState(value ?? '');
  const text = value ?? typed;
  return (
    <SearchInput
      {...rest}
      value={text}
      clearLabel={showClearButton ? '清除搜索内容' : null}
      onChangeText={next => {
        if (value === undefined) setTyped(next);
        onChangeText?.(next);
      }}
      onSubmitEditing={() => onSubmit?.(text)}
    />
  );
}

import { type ComponentProps, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { SearchInput } from './SearchInput';

interface SearchBarProps extends Omit<ComponentProps<typeof SearchInput>, 'value'> {
  /** Without it the bar keeps its own text. */
  value?: string;
  showClearButton?: boolean;
  /** The search key was pressed. */
  onSubmit?(text: string): void;
}

/** A search field in its place right below the header, on the header's ground. */
export function SearchBar({
  value,
  showClearButton = true,
  clearLabel = '清除搜索内容',
  style,
  onChangeText,
  onSubmit,
  ...rest
}: SearchBarProps) {
  const styles = useThemedStyles(createStyles);
  const [typed, setTyped] = useState(value ?? '');
  const text = value ?? typed;
  return (
    <View style={[styles.bar, style]}>
      <SearchInput
        onSubmitEditing={() => onSubmit?.(text)}
        {...rest}
        value={text}
        clearLabel={showClearButton ? clearLabel : null}
        onChangeText={next => {
          if (value === undefined) setTyped(next);
          onChangeText?.(next);
        }}
      />
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space2,
      backgroundColor: colors.background.canvas,
    },
  });

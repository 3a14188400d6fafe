import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { SearchInput } from '../controls/SearchInput';
import { type AppTheme, useThemedStyles } from '../theme/theme';

/** A search field in its place right below the header, on the header's ground. */
export function SearchBar(props: ComponentProps<typeof SearchInput>) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.bar}>
      <SearchInput {...props} />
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

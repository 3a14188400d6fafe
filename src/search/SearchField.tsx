import { useNavigation } from '@react-navigation/native';
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { Button, SearchInput } from '../ui';
import { spacing } from '../ui/theme/theme';

/** In place of a header: it takes the focus, and "取消" leaves the screen. */
export function SearchField(props: ComponentProps<typeof SearchInput>) {
  const navigation = useNavigation();
  return (
    <SafeAreaView edges={['top']}>
      <View style={styles.row}>
        <View style={styles.field}>
          <SearchInput autoFocus {...props} />
        </View>
        <Button type="ghost" title="取消" onPress={() => navigation.goBack()} />
      </View>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    paddingLeft: spacing.space4,
  },
  field: { flex: 1 },
});

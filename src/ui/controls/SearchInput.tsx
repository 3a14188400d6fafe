import type { ComponentProps } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { Icon } from '../icons/Icon';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { IconButton } from './IconButton';

interface SearchInputProps extends Omit<ComponentProps<typeof TextInput>, 'style'> {
  value: string;
}

export function SearchInput({ value, placeholder = '搜索', ...rest }: SearchInputProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.field}>
      <Icon name="magnify" size={20} color={colors.icon.secondary} />
      <TextInput
        role="searchbox"
        accessibilityLabel={placeholder}
        placeholderTextColor={colors.text.tertiary}
        returnKeyType="search"
        {...rest}
        placeholder={placeholder}
        value={value}
        style={styles.text}
      />
      {value !== '' && (
        <View style={styles.clear}>
          <IconButton
            icon="close-circle"
            size={18}
            accessibilityLabel="清除搜索"
            onPress={() => rest.onChangeText?.('')}
          />
        </View>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    field: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: 40,
      paddingLeft: spacing.space3,
      borderRadius: radii.lg,
      backgroundColor: colors.background.subtle,
    },
    text: {
      flex: 1,
      minWidth: 0,
      paddingHorizontal: spacing.space2,
      paddingVertical: 0,
      fontSize: typography.callout.fontSize,
      color: colors.text.primary,
      outlineWidth: 0,
      outlineStyle: 'solid',
    },
    // The button is taller than the field and must not stretch it.
    clear: { marginVertical: -2 },
  });

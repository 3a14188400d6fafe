import type { ComponentProps } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { LONGEST_SEARCH } from '../../core/textLimits';
import { Icon } from '../icons/Icon';
import { leaveFocus } from '../keysAndMouse';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { IconButton } from './IconButton';
import { useLengthLimit } from './useLengthLimit';

interface SearchInputProps extends Omit<ComponentProps<typeof TextInput>, 'style'> {
  value: string;
  /** The name of the button that empties the field; null for a field without it. */
  clearLabel?: string | null;
  style?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

export function SearchInput({
  value,
  placeholder = '搜索',
  clearLabel = '清除搜索',
  style,
  inputStyle,
  ...rest
}: SearchInputProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { limited } = useLengthLimit({ maxLength: LONGEST_SEARCH, ...rest, value });
  return (
    <View style={[styles.field, style]}>
      <Icon name="magnify" size={20} color={colors.icon.secondary} />
      <TextInput
        role="searchbox"
        accessibilityLabel={placeholder}
        placeholderTextColor={colors.text.tertiary}
        returnKeyType="search"
        // A phone's keyboard begins with a capital, which makes an account the name of nobody.
        autoCapitalize="none"
        autoCorrect={false}
        {...rest}
        {...limited}
        placeholder={placeholder}
        style={[styles.text, inputStyle]}
      />
      {value !== '' && clearLabel !== null && (
        <View style={styles.clear}>
          <IconButton
            {...leaveFocus}
            icon="close-circle"
            size={18}
            color={colors.icon.secondary}
            accessibilityLabel={clearLabel}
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

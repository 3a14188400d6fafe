import { type ComponentProps, createContext, useContext } from 'react';
import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface ButtonProps extends Omit<ComponentProps<typeof Pressable>, 'children' | 'style'> {
  title?: string;
  type?: 'primary' | 'secondary' | 'outline' | 'ghost' | 'danger';
  size?: 'small' | 'medium' | 'large';
  disabled?: boolean;
  loading?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** True where buttons share a row: the narrowest phones have no room for their usual width. */
export const SharedRow = createContext(false);

export function Button({
  title,
  type = 'primary',
  size = 'medium',
  disabled = false,
  loading = false,
  containerStyle,
  textStyle,
  ...rest
}: ButtonProps) {
  const { box, label, boxSizes, titleSizes, fills, pressedFills, titles, states } =
    useThemedStyles(createStyles);
  const isInSharedRow = useContext(SharedRow);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      {...rest}
      disabled={disabled || loading}
      aria-busy={loading}
      style={({ pressed }) => [
        box,
        boxSizes[size],
        isInSharedRow && boxSizes.shared,
        fills[type],
        pressed && pressedFills[type],
        disabled && states.disabled,
        containerStyle,
      ]}
    >
      {loading && <ActivityIndicator size="small" color={titles[type].color} />}
      <AppText
        style={[
          label,
          titleSizes[size],
          titles[type],
          disabled && states.disabledTitle,
          loading && states.loadingTitle,
          textStyle,
        ]}
      >
        {title}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing, typography }: AppTheme) => {
  const { action, background, border, surface, text } = colors;
  return {
    ...StyleSheet.create({
      box: {
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing.space2,
        paddingHorizontal: spacing.space4,
        paddingVertical: spacing.space2,
        borderRadius: radii.md,
      },
      label: { flexShrink: 1, textAlign: 'center' },
    }),
    boxSizes: StyleSheet.create({
      small: { minHeight: 44, minWidth: 60 },
      medium: { minHeight: 44, minWidth: 120 },
      large: { minHeight: 48, minWidth: 160 },
      shared: { minWidth: 0 },
    }),
    titleSizes: StyleSheet.create({
      small: typography.subhead,
      medium: { ...typography.callout, fontWeight: '600' },
      large: { ...typography.body, fontWeight: '600' },
    }),
    fills: StyleSheet.create({
      primary: { backgroundColor: action.primary },
      secondary: { backgroundColor: background.selected },
      outline: { backgroundColor: surface.primary, borderWidth: 1, borderColor: border.strong },
      ghost: {},
      danger: { backgroundColor: action.danger },
    }),
    pressedFills: StyleSheet.create({
      primary: { backgroundColor: action.primaryPressed },
      secondary: { backgroundColor: border.default },
      outline: { backgroundColor: background.selected },
      ghost: { backgroundColor: background.selected },
      danger: { backgroundColor: action.dangerPressed },
    }),
    titles: {
      primary: { color: text.inverse },
      secondary: { color: text.primary },
      outline: { color: text.primary },
      ghost: { color: text.primary },
      danger: { color: text.inverse },
    },
    states: StyleSheet.create({
      disabled: { backgroundColor: background.selected, borderColor: border.default },
      disabledTitle: { color: text.disabled },
      loadingTitle: { opacity: 0.72 },
    }),
  };
};

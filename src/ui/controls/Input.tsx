import { type ComponentProps, type ReactNode, useState } from 'react';
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { LONGEST_TEXT } from '../../core/textLimits';
import { keyboard } from '../../platform/input/keyboard';
import { invalid, Said, useDescription } from '../accessibility';
import { Icon } from '../icons/Icon';
import { leaveFocus } from '../keysAndMouse';
import { AppText } from '../text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { useLengthLimit } from './useLengthLimit';

interface InputProps extends Omit<ComponentProps<typeof TextInput>, 'style' | 'secureTextEntry'> {
  label?: string;
  required?: boolean;
  /** Marks the field as invalid. An empty text is no error. */
  error?: string;
  /** Shown while there is no error. */
  helper?: string;
  leftIcon?: ReactNode;
  /** Gives way to the show/hide button of a password. */
  rightIcon?: ReactNode;
  password?: boolean;
  /**
   * What the form's button does, for Enter on real keys. A phone's own key only puts the keyboard away,
   * for which people press it in the middle of a form; with `onSubmitEditing` it hands in.
   */
  onEnter?(): void;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  labelStyle?: StyleProp<TextStyle>;
}

/** While a password shows, a phone's keyboard would correct it like any word. */
const AS_TYPED = { autoCapitalize: 'none', autoCorrect: false, spellCheck: false } as const;

const OF_NUMBERS = /^(num|decimal|phone)/;
/** A Chinese keyboard writes a time as "０９：３０", and codes are pasted with blanks. */
const asNumbers = (text: string) => text.normalize('NFKC').replace(/\s/g, '');

export function Input({
  label,
  required,
  error,
  helper,
  leftIcon,
  rightIcon,
  password = false,
  editable = true,
  multiline = false,
  maxLength = LONGEST_TEXT,
  onFocus,
  onBlur,
  onChangeText,
  onEnter,
  onSubmitEditing = keyboard.hasKeys() ? onEnter : undefined,
  accessibilityHint,
  containerStyle,
  inputStyle,
  labelStyle,
  ...rest
}: InputProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const isOfNumbers = OF_NUMBERS.test(rest.keyboardType ?? rest.inputMode ?? '');
  const isCode = rest.autoComplete === 'one-time-code';
  const { limited, leave } = useLengthLimit({
    ...rest,
    // The field itself would count the blanks, and cut off a pasted code's last digits.
    maxLength: isCode ? 2 * maxLength : maxLength,
    secureTextEntry: password,
    onChangeText(text) {
      const read = isOfNumbers ? asNumbers(text) : text;
      onChangeText?.(isCode ? read.slice(0, maxLength) : read);
    },
  });
  const [isFocused, setFocused] = useState(false);
  const [isRevealed, setRevealed] = useState(false);
  const described = useDescription(error || helper);
  const isInvalid = !!error;
  return (
    <View style={[styles.block, containerStyle]}>
      {!!label && (
        <AppText variant="subhead" style={[styles.label, labelStyle]}>
          {label}
          {required && (
            <AppText variant="subhead" tone="danger">
              {' *'}
            </AppText>
          )}
        </AppText>
      )}
      <View
        style={[
          styles.field,
          multiline && styles.tallField,
          !editable && styles.lockedField,
          isFocused && styles.focusedField,
          isInvalid && styles.invalidField,
        ]}
      >
        {leftIcon && <View style={styles.leftIcon}>{leftIcon}</View>}
        <TextInput
          accessibilityLabel={label}
          placeholderTextColor={colors.text.tertiary}
          {...(password && AS_TYPED)}
          {...rest}
          {...limited}
          {...described.of}
          {...invalid(isInvalid)}
          accessibilityHint={error || accessibilityHint || helper}
          editable={editable}
          multiline={multiline}
          // A browser lets the keyboard into a locked field, and Enter with it.
          onSubmitEditing={editable ? onSubmitEditing : undefined}
          secureTextEntry={password && !isRevealed}
          onFocus={event => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={event => {
            setFocused(false);
            leave();
            onBlur?.(event);
          }}
          style={[styles.text, multiline && styles.tallText, inputStyle]}
        />
        {password ? (
          <Pressable
            {...leaveFocus}
            accessibilityRole="button"
            accessibilityLabel={isRevealed ? '隐藏密码' : '显示密码'}
            hitSlop={4}
            onPress={() => setRevealed(!isRevealed)}
            style={({ pressed }) => [styles.reveal, pressed && styles.pressedReveal]}
          >
            <Icon
              name={isRevealed ? 'eye-off-outline' : 'eye-outline'}
              size={20}
              color={colors.icon.secondary}
            />
          </Pressable>
        ) : (
          rightIcon && <View style={styles.rightIcon}>{rightIcon}</View>
        )}
      </View>
      {/* Stands before there is an error: screen readers announce what changes in it. */}
      <View aria-live="polite">
        {isInvalid && (
          <AppText variant="footnote" tone="danger" style={styles.message} {...described.text}>
            {error}
          </AppText>
        )}
        <Said words={error ?? ''} />
      </View>
      {!isInvalid && !!helper && (
        <AppText variant="footnote" tone="tertiary" style={styles.message} {...described.text}>
          {helper}
        </AppText>
      )}
    </View>
  );
}

export function Textarea(props: InputProps) {
  return <Input multiline {...props} />;
}

const createStyles = ({ colors, radii, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    block: { marginBottom: spacing.space4 },
    label: { marginBottom: spacing.space2 },
    field: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: 48,
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.md,
      backgroundColor: colors.surface.primary,
    },
    tallField: { minHeight: 96, alignItems: 'flex-start' },
    lockedField: { backgroundColor: colors.background.selected },
    // The wider border grows outwards, so that nothing moves.
    focusedField: { borderWidth: 2, margin: -1, borderColor: colors.border.focus },
    invalidField: { borderColor: colors.border.error },
    text: {
      flex: 1,
      minWidth: 0,
      minHeight: 46,
      paddingHorizontal: spacing.space3,
      paddingVertical: 0,
      fontSize: typography.body.fontSize,
      color: colors.text.primary,
      // The field's border shows the focus.
      outlineWidth: 0,
      outlineStyle: 'solid',
    },
    tallText: {
      minHeight: 94,
      paddingVertical: spacing.space3,
      textAlignVertical: 'top',
    },
    leftIcon: { marginLeft: spacing.space3 },
    rightIcon: { marginRight: spacing.space3 },
    reveal: {
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
    },
    pressedReveal: { backgroundColor: colors.background.selected },
    message: { marginTop: spacing.space1 },
  });

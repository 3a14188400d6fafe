import { type ComponentRef, useRef } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { type AppTheme, useThemedStyles } from '../../ui';

interface Props {
  /** One for each box; an empty text where there is none yet. */
  digits: readonly string[];
  isLocked: boolean;
  onChange(digits: string[]): void;
}

export function CodeBoxes({ digits, isLocked, onChange }: Props) {
  const styles = useThemedStyles(createStyles);
  const boxes = useRef<(ComponentRef<typeof TextInput> | null)[]>([]);
  const put = (place: number, digit: string) =>
    onChange(digits.map((held, at) => (at === place ? digit : held)));

  const type = (place: number, text: string) => {
    const digit = text.replace(/\D/g, '').slice(-1);
    put(place, digit);
    if (digit) boxes.current[place + 1]?.focus();
  };
  const stepBack = (place: number) => {
    if (place === 0 || digits[place] !== '') return;
    put(place - 1, '');
    boxes.current[place - 1]?.focus();
  };

  return (
    <View style={styles.row}>
      {digits.map((digit, place) => (
        <TextInput
          // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place
          key={place}
          ref={box => {
            boxes.current[place] = box;
          }}
          accessibilityLabel={`第 ${place + 1} 位数字`}
          inputMode="numeric"
          caretHidden
          selectTextOnFocus
          readOnly={isLocked}
          value={digit}
          onChangeText={text => type(place, text)}
          onKeyPress={({ nativeEvent }) => nativeEvent.key === 'Backspace' && stepBack(place)}
          style={[styles.box, isLocked && styles.locked]}
        />
      ))}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', gap: spacing.space3 },
    box: {
      width: 56,
      height: 64,
      padding: 0,
      borderWidth: 1,
      borderColor: colors.action.accent,
      borderRadius: radii.md,
      fontSize: 28,
      fontWeight: '600',
      textAlign: 'center',
      color: colors.text.primary,
    },
    locked: { borderColor: colors.border.strong, backgroundColor: colors.background.subtle },
  });

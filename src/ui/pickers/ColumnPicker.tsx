import { type ComponentRef, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, type ScrollViewInstance, StyleSheet, View } from 'react-native';
import { snapping } from '../../platform/screen/gestureStyle';
import { chooseByArrows } from '../keysAndMouse';
import { AppText } from '../text/AppText';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { recognizeTurns } from './turning';

export interface Column {
  title: string;
  /** In order. */
  options: readonly string[];
  /** Need not be among the options: the column then opens where it would stand. */
  value: string;
  labelOf?(option: string): string;
  onChange(option: string): void;
}

const ROW = 44;
/** Half a row shows at either end, where it goes on. A low window has less room. */
const HEIGHT = 6 * ROW;

/** Scrolling columns side by side, with one picked entry each. */
export function ColumnPicker({ columns }: { columns: readonly Column[] }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.columns}>
      {columns.map(column => (
        <PickerColumn key={column.title} {...column} />
      ))}
    </View>
  );
}

function PickerColumn({ title, options, value, labelOf = option => option, onChange }: Column) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const scroller = useRef<ScrollViewInstance>(null);
  const pressed = useRef<string>(undefined);
  const [height = HEIGHT, setHeight] = useState<number>();
  const place = options.includes(value)
    ? options.indexOf(value)
    : options.filter(option => option < value).length;
  const tabStop = Math.min(place, options.length - 1);
  const rest = useRef<(row: number) => void>(undefined);
  const [turning] = useState(() => recognizeTurns(ROW, row => rest.current?.(row)));
  useEffect(() => turning.forget, [turning]);
  // What the keyboard or another column has changed comes into view; what was pressed or turned to
  // stays under the finger.
  useEffect(() => {
    if (pressed.current !== value) {
      turning.forget();
      scroller.current?.scrollTo({ y: place * ROW, animated: false });
    }
    pressed.current = value;
    rest.current = row => {
      const option = options[row];
      if (option !== undefined && option !== value) pick(option);
    };
  });

  const entries = useRef(new Map<string, ComponentRef<typeof View> | null>());
  const pick = (option: string) => {
    turning.forget();
    pressed.current = option;
    onChange(option);
  };
  const stepTo = (option: string | undefined) => {
    if (option === undefined) return;
    entries.current.get(option)?.focus();
    onChange(option);
  };

  return (
    <View style={styles.column}>
      <AppText variant="footnote" tone="tertiary" style={styles.title}>
        {title}
      </AppText>
      <ScrollView
        ref={scroller}
        role="radiogroup"
        aria-label={title}
        showsVerticalScrollIndicator={false}
        onLayout={({ nativeEvent }) => {
          // In the new height the choice comes into view again.
          pressed.current = undefined;
          setHeight(nativeEvent.layout.height);
        }}
        // Android rounds an interval to whole pixels, and would stray further with each row.
        snapToOffsets={options.map((_, row) => row * ROW)}
        scrollEventThrottle={1}
        {...turning.handlers}
        style={[styles.scroller, snapping.column]}
        // The first and the last can stand in the middle too.
        contentContainerStyle={{ paddingVertical: (height - ROW) / 2 }}
      >
        {options.map((option, index) => {
          const isPicked = option === value;
          return (
            <Pressable
              key={option}
              ref={entry => void entries.current.set(option, entry)}
              role="radio"
              aria-label={labelOf(option)}
              aria-checked={isPicked}
              onPress={() => pick(option)}
              {...chooseByArrows(index === tabStop, by => stepTo(options[tabStop + by]))}
              style={state => [
                styles.row,
                snapping.row,
                state.pressed && styles.pressed,
                isPicked && styles.picked,
              ]}
            >
              <AppText
                variant={isPicked ? 'bodyMedium' : 'body'}
                numberOfLines={1}
                maxFontSizeMultiplier={1.4}
                style={isPicked && { color: colors.action.accentPressed }}
              >
                {labelOf(option)}
              </AppText>
            </Pressable>
          );
        })}
      </ScrollView>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    columns: { flexDirection: 'row', flexShrink: 1, gap: spacing.space2 },
    column: { flex: 1, gap: spacing.space2 },
    title: { textAlign: 'center' },
    scroller: { height: HEIGHT, flexGrow: 0 },
    row: {
      height: ROW,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    picked: { backgroundColor: colors.background.accentSoft },
  });

import { useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { clamp } from '../core/clamp';
import { allGestures } from '../platform/screen/gestureStyle';
import { AppText, type AppTheme, useThemedStyles } from '../ui';
import { chosen } from '../ui/accessibility';
import { immersiveColors } from '../ui/theme/theme';

const ALPHABET = [...'#ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

interface Props {
  letters?: readonly string[];
  selectedLetter?: string;
  /** A finger has come down on the letter, or a key has pressed it. */
  onLetterPress?(letter: string): void;
  /** The finger has slid onto another letter. */
  onLetterSlide?(letter: string): void;
  showBubble?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The column of letters beside a list. While a finger is on it, a bubble shows the letter. */
export function AlphabetIndex(props: Props) {
  const { letters = ALPHABET, selectedLetter, onLetterPress, showBubble = true } = props;
  const styles = useThemedStyles(createStyles);
  const [touched, setTouched] = useState<string>();
  /** In the window. On Android the `locationY` of a finger that moves is that in whatever lies beneath it. */
  const top = useRef(0);

  const begin = (event: GestureResponderEvent) => {
    top.current = event.nativeEvent.pageY - event.nativeEvent.locationY;
    follow(onLetterPress)(event);
  };
  const follow =
    (report: Props['onLetterPress']) =>
    ({ nativeEvent }: GestureResponderEvent) => {
      const letter = letterAt(letters, nativeEvent.pageY - top.current);
      if (!letter || letter === touched) return;
      setTouched(letter);
      report?.(letter);
    };
  const release = () => setTouched(undefined);

  return (
    <View pointerEvents="box-none" style={[styles.place, props.style]}>
      <View
        style={allGestures}
        onStartShouldSetResponder={() => true}
        onMoveShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        onResponderGrant={begin}
        onResponderMove={follow(props.onLetterSlide)}
        onResponderRelease={release}
        onResponderTerminate={release}
      >
        {/* Fingers belong to the column; keyboards and screen readers press single letters. */}
        <View pointerEvents="none">
          {letters.map(letter => (
            <Pressable
              key={letter}
              accessibilityRole="button"
              accessibilityLabel={`字母 ${letter}`}
              {...chosen(letter === selectedLetter)}
              onPress={() => onLetterPress?.(letter)}
              style={styles.cell}
            >
              <AppText
                allowFontScaling={false}
                selectable={false}
                style={[styles.letter, letter === selectedLetter && styles.selected]}
              >
                {letter}
              </AppText>
            </Pressable>
          ))}
        </View>
      </View>
      <View pointerEvents="none" aria-live="polite" style={styles.bubblePlace}>
        {showBubble && touched && (
          <View style={styles.bubble}>
            <AppText variant="title1" style={styles.bubbleLetter}>
              {touched}
            </AppText>
          </View>
        )}
      </View>
    </View>
  );
}

const LETTER_HEIGHT = 16;

/** The letter at a height in the column; beyond its ends the first or the last one. */
export function letterAt(letters: readonly string[], y: number): string | undefined {
  const index = Math.floor(y / LETTER_HEIGHT);
  return letters[clamp(index, 0, letters.length - 1)];
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    place: {
      position: 'absolute',
      top: 0,
      right: 0,
      bottom: 0,
      flexDirection: 'row-reverse',
      alignItems: 'center',
    },
    cell: { width: 28, height: LETTER_HEIGHT, alignItems: 'center', justifyContent: 'center' },
    letter: { fontSize: 11, lineHeight: 14, color: colors.text.tertiary },
    selected: { fontWeight: '600', color: colors.action.accent },
    bubblePlace: { width: 60, height: 60, marginRight: spacing.space3 },
    bubble: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.full,
      backgroundColor: colors.overlay.strong,
    },
    // The ground is dark in both themes.
    bubbleLetter: { color: immersiveColors.text },
  });

import type { TextStyle } from 'react-native';
import type { Unsubscribe } from '../unsubscribe';

/** The font of emoji pictures: its two ranges of private characters begin at these code points. */
export const EMOJI_FONT = {
  family: 'ChatEmoji',
  file: 'ChatEmoji.ttf',
  /** For a browser that draws no other pictures. */
  svgFile: 'ChatEmojiSvg.ttf',
  small: 0xf0000,
  big: 0xf0800,
} as const;

/** What a text field needs to hold emoji. `field` is what the ref of a `TextInput` holds. */
export interface EmojiField {
  /** Gives a field the picture font. Null where there is none: the system's emoji stand in. */
  fontStyle: TextStyle | null;
  /** Fetches the font before the first picture needs it. */
  loadFont(): void;
  /** Says when an input method begins and ends a word, on a computer. */
  onComposition(field: unknown, listener: (isComposing: boolean) => void): Unsubscribe;
  /**
   * Puts the characters in place of the selection and gives the new text. `known` is what the field
   * last reported, for where it can't be asked.
   */
  insert(field: unknown, characters: string, known: FieldContent): string;
  /** Other programs get from the field what `toText` makes of it, and it gets theirs by `toShown`. */
  onClipboard(field: unknown, toText: Respell, toShown: Respell): Unsubscribe;
}

type Respell = (text: string) => string;

interface FieldContent {
  text: string;
  selection: { start: number; end: number };
}

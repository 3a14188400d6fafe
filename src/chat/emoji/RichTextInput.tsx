/** A text field that shows emoji, while the text that it takes and reports holds their markers. */
import {
  type ComponentProps,
  type ComponentRef,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { TextInput, type TextInputChangeEvent } from 'react-native';
import { withEmojiCharacters } from '../../core/messages/content';
import { caretAfter, placeCaret } from '../../platform/input/caret';
import { emojiField } from '../../platform/input/emojiField';
import { keyboard } from '../../platform/input/keyboard';
import { IN_PICTURE_FONT, IN_SYSTEM_EMOJI, toFieldText } from './fieldText';

export interface RichTextInputHandle {
  /** At the caret, also while the field has no focus. The owner hears of it as of any change. */
  insertEmoji(key: string, isBig: boolean): void;
  focus(): void;
  blur(): void;
}

interface Props extends Omit<ComponentProps<typeof TextInput>, 'ref' | 'onChangeText'> {
  ref?: Ref<RichTextInputHandle>;
  value: string;
  /**
   * `caret` is its place in the text. Not called for the letters of a word that an input method is
   * still composing.
   */
  onChangeText(text: string, caret: number): void;
}

interface Held {
  value: string;
  shown: string;
  /** What was shown before the owner took the field over, as it does with its first text. */
  replaced?: string;
}

/** Milliseconds after which a phone's field has surely been emptied. */
const LAG = 300;

const spelling = emojiField.fontStyle ? IN_PICTURE_FONT : IN_SYSTEM_EMOJI;
const toPlainText = (shown: string) => withEmojiCharacters(spelling.toMarkers(shown));
const toShown = (text: string) => toFieldText(IN_SYSTEM_EMOJI.toMarkers(text), spelling);

export function RichTextInput({ ref, value, onChangeText, style, ...rest }: Props) {
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  // The owner's echo of a report changes nothing; any other value takes the field over.
  const [held, setHeld] = useState<Held>(() => ({
    value,
    shown: toFieldText(value, spelling),
    replaced: '',
  }));
  if (value !== held.value) {
    setHeld({ value, shown: toFieldText(value, spelling), replaced: held.shown });
  }

  /** What the owner has emptied the field of, until the field shows that it is. */
  const taken = useRef({ shown: '', at: 0 });
  /** At the end, until the field says otherwise. */
  const selection = useRef({ start: held.shown.length, end: held.shown.length });
  useLayoutEffect(() => {
    const { shown, replaced } = held;
    if (replaced === undefined) return;
    // Behind what the owner has written: in the middle of a text, or at its end.
    const rest = replaced.slice(selection.current.end);
    const caret = shown.length - (shown.endsWith(rest) ? rest.length : 0);
    selection.current = { start: caret, end: caret };
    placeCaret(field.current, caret, shown.length);
    taken.current = { shown: shown === '' ? replaced : '', at: Date.now() };
  }, [held]);
  const report = (shown: string) => {
    const text = spelling.toMarkers(shown);
    // Backspace takes a big emoji and leaves what made it big, which must not stay for the next.
    setHeld({ value: text, shown: toFieldText(text, spelling) });
    onChangeText(text, spelling.toMarkers(shown.slice(0, selection.current.end)).length);
  };

  /** The field's text while a word is being composed. */
  const composed = useRef<string>(undefined);
  const followComposition = useEffectEvent((isComposing: boolean) => {
    const shown = composed.current;
    composed.current = isComposing ? held.shown : undefined;
    if (!isComposing && shown !== undefined) report(shown);
  });
  useEffect(() => emojiField.onComposition(field.current, followComposition), []);
  useEffect(() => emojiField.onClipboard(field.current, toPlainText, toShown), []);
  const change = (event: TextInputChangeEvent) => {
    const { text } = event.nativeEvent;
    // A phone's field refuses to be emptied when the next letter has come meanwhile, and keeps both.
    const { shown: before, at } = taken.current;
    const isLate = !keyboard.hasKeys() && Date.now() - at < LAG && text.startsWith(before);
    const kept = isLate && text !== before ? before.length : 0;
    if (kept === 0) taken.current = { shown: '', at };
    const shown = text.slice(kept);
    const caret = caretAfter(event) - kept;
    selection.current = { start: caret, end: caret };
    if (composed.current === undefined) return report(shown);
    composed.current = shown;
    setHeld({ value, shown });
  };

  useImperativeHandle(ref, () => ({
    insertEmoji(key, isBig) {
      const characters = spelling.characters(key, isBig);
      const known = { text: held.shown, selection: selection.current };
      const caret = Math.min(known.selection.start, known.text.length) + characters.length;
      selection.current = { start: caret, end: caret };
      report(emojiField.insert(field.current, characters, known));
    },
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
  }));

  return (
    <TextInput
      {...rest}
      ref={field}
      multiline
      value={held.shown}
      onChange={change}
      onSelectionChange={event => {
        selection.current = event.nativeEvent.selection;
      }}
      style={[style, emojiField.fontStyle]}
    />
  );
}

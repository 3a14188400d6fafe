/** A text field that shows emoji, while the text that it takes and reports holds their markers. */
import {
  type ComponentProps,
  type ComponentRef,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { TextInput } from 'react-native';
import { emojiField } from '../../platform/input/emojiField';
import { IN_PICTURE_FONT, IN_SYSTEM_EMOJI, toFieldText } from './fieldText';

export interface RichTextInputHandle {
  /** At the caret, also while the field has no focus. The owner hears of it as of any change. */
  insertEmoji(key: string, isBig: boolean): void;
  focus(): void;
  blur(): void;
}

interface Props extends Omit<ComponentProps<typeof TextInput>, 'ref'> {
  ref?: Ref<RichTextInputHandle>;
  value: string;
  /** Not called for the letters of a word that an input method is still composing. */
  onChangeText(text: string): void;
}

const spelling = emojiField.fontStyle ? IN_PICTURE_FONT : IN_SYSTEM_EMOJI;

export function RichTextInput({ ref, value, onChangeText, style, ...rest }: Props) {
  const field = useRef<ComponentRef<typeof TextInput>>(null);
  // The owner's echo of a report changes nothing; any other value takes the field over.
  const [held, setHeld] = useState(() => ({ value, shown: toFieldText(value, spelling) }));
  if (value !== held.value) setHeld({ value, shown: toFieldText(value, spelling) });

  const report = (shown: string) => {
    const text = spelling.toMarkers(shown);
    setHeld({ value: text, shown });
    onChangeText(text);
  };

  /** The field's text while a word is being composed. */
  const composed = useRef<string>(undefined);
  const followComposition = useEffectEvent((isComposing: boolean) => {
    const shown = composed.current;
    composed.current = isComposing ? held.shown : undefined;
    if (!isComposing && shown !== undefined) report(shown);
  });
  useEffect(() => emojiField.onComposition(field.current, followComposition), []);
  const change = (shown: string) => {
    if (composed.current === undefined) return report(shown);
    composed.current = shown;
    setHeld({ value, shown });
  };

  /** At the end, until the field says otherwise. */
  const selection = useRef({ start: held.shown.length, end: held.shown.length });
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
      onChangeText={change}
      onSelectionChange={event => {
        selection.current = event.nativeEvent.selection;
      }}
      style={[style, emojiField.fontStyle]}
    />
  );
}

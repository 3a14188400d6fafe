import type { TextInputChangeEvent } from 'react-native';

export function caretAfter({ nativeEvent }: TextInputChangeEvent): number {
  const field: unknown = nativeEvent.target;
  return field instanceof HTMLTextAreaElement ? field.selectionEnd : nativeEvent.text.length;
}

/** The first text leaves it at the beginning, a new one throws it to the end. */
export function placeCaret(field: unknown, caret: number, _length: number): void {
  // Only where it isn't yet: an older Safari takes the focus along, and a phone's keyboard comes up.
  if (field instanceof HTMLTextAreaElement && field.selectionEnd !== caret) {
    field.setSelectionRange(caret, caret);
  }
}

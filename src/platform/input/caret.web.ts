import type { TextInputChangeEvent } from 'react-native';

export function caretAfter({ nativeEvent }: TextInputChangeEvent): number {
  const field: unknown = nativeEvent.target;
  return field instanceof HTMLTextAreaElement ? field.selectionEnd : nativeEvent.text.length;
}

/** A new value has thrown it to the end. */
export function placeCaret(field: unknown, caret: number): void {
  if (field instanceof HTMLTextAreaElement && caret < field.value.length) {
    field.setSelectionRange(caret, caret);
  }
}

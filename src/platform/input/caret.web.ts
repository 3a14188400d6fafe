import type { TextInputChangeEvent } from 'react-native';

export function caretAfter({ nativeEvent }: TextInputChangeEvent): number {
  const field: unknown = nativeEvent.target;
  return field instanceof HTMLTextAreaElement ? field.selectionEnd : nativeEvent.text.length;
}

import type { TextInputChangeEvent } from 'react-native';

/** Where the caret of a text field stands after this change. A field of several lines is asked. */
export const caretAfter = ({ nativeEvent }: TextInputChangeEvent): number =>
  nativeEvent.selection?.end ?? nativeEvent.text.length;

/** Where the text was replaced from outside. A phone's field keeps the caret's distance from the end by itself. */
export function placeCaret(_field: unknown, _caret: number): void {}

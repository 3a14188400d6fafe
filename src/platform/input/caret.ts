import type { TextInputChangeEvent } from 'react-native';

/** Where the caret of a text field stands after this change. A field of several lines is asked. */
export const caretAfter = ({ nativeEvent }: TextInputChangeEvent): number =>
  nativeEvent.selection?.end ?? nativeEvent.text.length;

import type { ComponentRef } from 'react';
import type { TextInput, TextInputChangeEvent } from 'react-native';
import { device } from '../system/device';

/** Where the caret of a text field stands after this change. A field of several lines is asked. */
export const caretAfter = ({ nativeEvent }: TextInputChangeEvent): number =>
  nativeEvent.selection?.end ?? nativeEvent.text.length;

/**
 * Where the text of this length was written from outside. An iPhone's field keeps the caret's distance
 * from the end by itself; Android's keeps its share of the text, which may lie within a name.
 */
export function placeCaret(
  field: ComponentRef<typeof TextInput> | null,
  caret: number,
  length: number,
): void {
  if (device.os === 'android' && caret < length) field?.setSelection(caret, caret);
}

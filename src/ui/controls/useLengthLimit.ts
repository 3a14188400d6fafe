import { type ComponentProps, useState } from 'react';
import type { TextInput } from 'react-native';
import { device } from '../../platform/system/device';

type Field = Pick<
  ComponentProps<typeof TextInput>,
  'value' | 'maxLength' | 'keyboardType' | 'secureTextEntry' | 'onChangeText'
>;

/**
 * An iPhone's field counts the letters of a word that is still being composed, and refuses the rest of
 * it: forty letters of pinyin don't fit where their ten characters would. There the field takes more
 * and reports what fits. It shows that once it is left, since nothing tells when a word is composed.
 */
export function useLengthLimit({ value, maxLength: limit = 0, onChangeText, ...kind }: Field) {
  const [typed, setTyped] = useState('');
  // What was written elsewhere may be longer: an Android phone would cut off its end.
  const maxLength = Math.max(limit, value?.length ?? 0);
  const fitting = (text: string) => text.slice(0, maxLength).replace(/[\ud800-\udbff]$/, '');
  const composesWords = !kind.keyboardType && !kind.secureTextEntry;
  if (device.os !== 'ios' || !composesWords || value === undefined)
    return { limited: { value, maxLength, onChangeText }, leave() {} };
  return {
    limited: {
      // The owner may have put another text in its place.
      value: value === fitting(typed) ? typed : value,
      onChangeText(text: string) {
        setTyped(text);
        onChangeText?.(fitting(text));
      },
    },
    leave: () => setTyped(''),
  };
}

import { type ComponentProps, useState } from 'react';
import type { TextInput } from 'react-native';
import { withoutSyllableGaps } from '../../core/typedText';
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
  const [typed, setTyped] = useState<{ text: string; reported: string }>();
  const isTyped = value === typed?.reported;
  const [maxLength, setMaxLength] = useState(limit);
  // What was written elsewhere may be longer, and can be changed at that length. A word that is being
  // composed runs over too, but only until the browser cuts it.
  if (value !== undefined && !isTyped && value.length > maxLength) setMaxLength(value.length);
  const composesWords = !kind.keyboardType && !kind.secureTextEntry;
  const takesMore = device.os === 'ios' && composesWords && value !== undefined;
  return {
    limited: {
      // The owner may have put another text in its place.
      value: takesMore && isTyped ? typed?.text : value,
      maxLength: takesMore ? undefined : maxLength,
      onChangeText(text: string) {
        const reported = takesMore ? fitting(withoutSyllableGaps(text), value, maxLength) : text;
        setTyped({ text, reported });
        onChangeText?.(reported);
      },
    },
    leave: () => setTyped(undefined),
  };
}

/** What is typed into a full text gives way, not the end of the text. */
function fitting(text: string, before: string, maxLength: number): string {
  if (text.length <= maxLength) return text;
  let kept = 0;
  while (text.at(-kept - 1) === before.at(-kept - 1)) kept += 1;
  const beginning = text.slice(0, maxLength - kept).replace(/[\ud800-\udbff]$/, '');
  return beginning + text.slice(text.length - kept);
}

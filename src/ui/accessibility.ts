/**
 * What a screen reader needs beyond React Native's own properties. `role` or `accessibilityRole`,
 * `accessibilityLabel` and the `aria-…` states work on phones and in browsers; a browser ignores
 * `accessibilityState`.
 */
import { isValidElement, type ReactNode, useEffect, useId } from 'react';
import { AccessibilityInfo } from 'react-native';
import { device } from '../platform/system/device';

/**
 * A button that is or isn't chosen: "selected" on a phone, "pressed" in a browser, which would call
 * every button with this state a toggle: leave it undefined where nothing can be chosen.
 */
export const chosen = (isChosen: boolean | undefined) => ({
  accessibilityState: { selected: isChosen === true },
  'aria-pressed': isChosen,
});

/** Below the screen's own title. */
export const subheading = { role: 'heading', 'aria-level': 2 } as const;

export const invalid = (isInvalid: boolean) => ({ 'aria-invalid': isInvalid });

/** The words that an element shows: those of the kit have them in `text`, `value` or `children`. */
export function wordsOf(shown: ReactNode): string {
  if (typeof shown === 'string' || typeof shown === 'number') return String(shown);
  if (Array.isArray(shown)) return shown.map(wordsOf).join('');
  if (!isValidElement<Record<'text' | 'value' | 'children', ReactNode>>(shown)) return '';
  const { text, value, children } = shown.props;
  return wordsOf(text ?? value ?? children);
}

/**
 * What an element shows beside its label, which would be all that is read: a phone takes the words, a
 * browser the elements that have `text` and `more`.
 */
export function useDescription(shown: ReactNode, more?: ReactNode) {
  const id = useId();
  const moreId = `${id}more`;
  const words = [wordsOf(shown), wordsOf(more)];
  const ids = [id, moreId].filter((_, place) => words[place]);
  const accessibilityHint = words.filter(Boolean).join('，');
  return {
    of: accessibilityHint ? { accessibilityHint, 'aria-describedby': ids.join(' ') } : undefined,
    text: { id },
    more: { id: moreId },
  };
}

/**
 * Stands beside what comes or changes by itself. Browsers and Android follow `aria-live`, an iPhone is
 * told the words, after what it is saying.
 */
export function Said({ words }: { words: string }) {
  useEffect(() => {
    if (words === '' || device.os !== 'ios') return;
    AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });
  }, [words]);
  return null;
}

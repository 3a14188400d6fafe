/**
 * What a browser's keyboard and screen reader need beyond React Native's own properties. Phones
 * ignore most of these, they have it from the system. Everything else: `role` or `accessibilityRole`,
 * `accessibilityLabel` and the `aria-…` states work in both; a browser ignores `accessibilityState`.
 */
import { isValidElement, type ReactNode, useEffect, useId } from 'react';
import { AccessibilityInfo, type KeyDownEvent } from 'react-native';
import { device } from '../platform/system/device';

/** Check boxes, radios, switches and tabs answer to the space bar; React Native Web has it for buttons. */
export const pressOnSpace = (press: () => void) => ({
  onKeyDown: (event: KeyDownEvent) => {
    if (event.nativeEvent.key !== ' ') return;
    event.preventDefault();
    if (!event.nativeEvent.repeat) press();
  },
});

/**
 * An entry of a long choice. Tab stops at one entry of it only; from there the arrow keys `step` to
 * the others.
 */
export const chooseByArrows = (isTabStop: boolean, step: (by: -1 | 0 | 1) => void) => ({
  tabIndex: isTabStop ? (0 as const) : (-1 as const),
  onKeyDown: (event: KeyDownEvent) => {
    const by = STEPS[event.nativeEvent.key];
    if (by === undefined) return;
    event.preventDefault();
    step(by);
  },
});

const STEPS: Record<string, -1 | 0 | 1> = { ArrowUp: -1, ' ': 0, ArrowDown: 1 };

/** The space bar holds what a finger holds, until it is let go or the focus leaves. */
export const holdByKeyboard = (report: (what: 'press' | 'lift' | 'abort') => void) => {
  const on = (what: 'press' | 'lift') => (event: KeyDownEvent) => {
    if (event.nativeEvent.key !== ' ') return;
    event.preventDefault();
    if (!event.nativeEvent.repeat) report(what);
  };
  return { onKeyDown: on('press'), onKeyUp: on('lift'), onBlur: () => report('abort') };
};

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

/** Milliseconds. So long a touch is a long press. */
const LONG_PRESS = 500;
let touchedAt = 0;

/**
 * What a long press does on a phone, for a mouse's right button and the menu key. The finger that
 * pressed long leaves without pressing what has come under it: browsers take its end for a click.
 */
export const openMenuByMouse = (open: () => void) => ({
  onTouchStart: () => {
    touchedAt = Date.now();
  },
  onTouchEnd: (event: { cancelable?: boolean | null; preventDefault(): void }) => {
    // The end of a scroll can't be prevented, and presses nothing.
    if (event.cancelable && Date.now() - touchedAt >= LONG_PRESS) event.preventDefault();
  },
  onContextMenu: (event: { defaultPrevented: boolean; preventDefault(): void }) => {
    // A browser asks for its own menu after a long touch too, which has been answered by then.
    if (event.defaultPrevented) return;
    event.preventDefault();
    open();
  },
});

/** The same with a key: Enter, unless that does what a tap does. */
export const openMenuByMouseAndKeyboard = (open: () => void, key: 'Enter' | ' ' = 'Enter') => ({
  ...openMenuByMouse(open),
  ...pressOn(key, open),
});

/** A field that has the focus already tells of no other by `onFocus`. */
export const onClickInto = (tell: () => void): object => ({ onMouseDown: tell });

/** For a button inside a field: a mouse leaves the focus in the field, as a finger does on a phone. */
export const leaveFocus: object = {
  onMouseDown: (event: { preventDefault(): void }) => event.preventDefault(),
};

/** Makes a link inside a text reachable for the keyboard. */
export const linkByKeyboard = (open: () => void) => ({
  tabIndex: 0 as const,
  ...pressOn('Enter', open),
});

const pressOn = (key: 'Enter' | ' ', press: () => void) => ({
  onKeyDown: (event: KeyDownEvent) => {
    if (event.nativeEvent.key !== key) return;
    // The bubble around a link has an answer of its own.
    event.stopPropagation();
    // What opens has the focus at once, and the same key would press its first button.
    event.preventDefault();
    press();
  },
});

/**
 * What a browser's keyboard and mouse need beyond React Native's own properties. Phones ignore these:
 * they have it from the system.
 */
import type { KeyDownEvent } from 'react-native';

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

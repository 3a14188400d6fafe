/** A phone's browser shrinks the visual viewport for its keyboard; a computer has none. */

import type { Unsubscribe } from '../unsubscribe';
import type { KeyboardFeed } from './keyboard.types';

const inset = () => {
  const viewport = window.visualViewport;
  return viewport ? Math.max(0, window.innerHeight - viewport.height - viewport.offsetTop) : 0;
};

function onChange(listener: (inset: number) => void): Unsubscribe {
  const report = () => listener(inset());
  window.visualViewport?.addEventListener('resize', report);
  return () => window.visualViewport?.removeEventListener('resize', report);
}

/** Whoever has a mouse has a keyboard. */
const hasKeys = () => matchMedia('(pointer: fine)').matches;

export const keyboard: KeyboardFeed = {
  onShown: listener => onChange(height => height > 0 && listener(height)),
  onHidden: listener => onChange(height => height === 0 && listener()),
  dismiss: () => {
    // A button brings up no keyboard, and who has reached it by keys goes on from there.
    const focused = document.activeElement;
    if (focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement)
      focused.blur();
  },
  aboveField: {},
  showSoon() {},
  afterCorrection: act => act(),
  hasKeys,
  isSendKey({ nativeEvent }) {
    if (!(nativeEvent instanceof KeyboardEvent) || !hasKeys()) return false;
    const { key, shiftKey, isComposing, keyCode } = nativeEvent;
    // Safari says that the word is finished before the key that finishes it, but keeps this code.
    return key === 'Enter' && !shiftKey && !isComposing && keyCode !== 229;
  },
};

/** What the browser draws itself follows the theme: dialogs, the focus, scroll bars, the page's edge. */
import { keyValue } from '../storage/keyValue.web';
import type { SystemColors } from './systemColors.types';

export function showSystemColors({ scheme, followsDevice, ...colors }: SystemColors): void {
  const { style } = document.documentElement;
  style.colorScheme = scheme;
  for (const [name, color] of Object.entries(colors)) style.setProperty(`--${name}`, color);
  // For the page's first frame next time. A browser that keeps nothing, or is full, does without.
  keyValue.setItem('look', style.cssText).catch(() => {});
}
